#pragma once
#include "battle/show/Graph.h"
#include "core/GameClock.h"
#include "engine/Runtime.h"

// Creates effects that come in bursts, such as damage numbers and words. Spreads them over several frames and drops
// those that are late.
class EffectMgr {
public:
	// Creates an effect in one of the next frames and passes it to `onCreated`:
	//
	//	the<EffectMgr>().request<BattleWordEffect>(at, 0, [](auto &word) { word.playCrit(); }, 102);
	template <class Effect, class Then, class... Params>
	void request(Vec2 at, double depth, Then onCreated, Params... params)
	{
		requested.push_back({the<GameClock>().timeSinceAppStart(), [=](Node &layer) {
								 const auto effect = Effect::create(params...);
								 effect->setPosition(at);
								 layer.add(effect, depth);
								 onCreated(*effect);
							 }});
	}

	void update(Node &effectLayer); // once a frame while the game isn't paused

private:
	struct Request {
		double ts; // time of the request, by the game clock
		std::function<void(Node &layer)> make;
	};
	std::vector<Request> requested;
};
