#pragma once
#include "battle/show/SceneEffect.h"

struct SceneEffectOptions {
	bool removes = true;				 // when the movement has ended
	std::function<void(Graph &)> loaded; // may come before `create` returns
	std::function<void()> ended;		 // 0.1 s after the movement, also when the effect stays
	std::string movement;				 // the first one when left out
};

// An effect that may stay and play a movement of choice:
//
//	node.add(SceneEffect_1::create(2101, {.removes = false, .movement = "effect2"}));
class SceneEffect_1 : public SceneEffect {
public:
	static std::shared_ptr<SceneEffect_1> create(int resId, SceneEffectOptions options = {});
	SceneEffect_1(int resId, SceneEffectOptions options);

protected:
	void initAfterResLoaded() override;
	void animationHandler(const std::string &movement) override;

private:
	const SceneEffectOptions options;
};
