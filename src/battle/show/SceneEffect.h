#pragma once
#include "battle/show/Graph.h"

struct SceneEffectOptions {
	bool removes = true; // when the movement has ended
	std::function<void(Graph &)> loaded; // may come before `create` returns
	std::function<void()> ended; // 0.1 s after the movement, also when the effect stays
	std::string movement; // the first one when left out
	bool waits = false; // hidden, until it is started; not with a movement
};

// An effect that plays a movement once and goes away, or stays:
//
//	node.add(SceneEffect::create(2101, {.removes = false, .movement = "effect2"}));
class SceneEffect : public Graph {
public:
	static std::shared_ptr<SceneEffect> create(int resId, SceneEffectOptions options = {});
	explicit SceneEffect(int resId, SceneEffectOptions options = {});

	void start();

protected:
	void initAfterResLoaded() override;
	void animationHandler(const std::string &movement) override;

	const SceneEffectOptions options;
};

// The light of what was gained: it flies to whoever gets it and bursts there.
std::shared_ptr<SceneEffect> flyingLight(Vec2 from, Vec2 over, Vec2 to, std::function<void()> there = {});
