#pragma once
#include "battle/show/Graph.h"

struct SceneEffectOptions {
	bool removes = true; // removes itself after the movement
	std::function<void(Graph &)> onLoaded; // may be called before `create` returns
	std::function<void()> onEnded; // called 0.1 s after the movement, even if the effect stays
	std::string movement; // default: the first movement of the file
	bool startsHidden = false; // stays hidden until `start`; ignored if `movement` is set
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

// Length of a movement in seconds, read from the resource's file; 0 if there is none. A fight uses it to wait as long
// as an animation takes, even if nothing is displayed.
double resourceMovementSeconds(int resId, const std::string &movement);

// The light of a received reward. It flies to the receiver and bursts there.
std::shared_ptr<SceneEffect> createFlyingLight(Vec2 from, Vec2 via, Vec2 to, std::function<void()> onArrived = {});
