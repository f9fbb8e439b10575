/*
 * Plays an effect as its options say: `loaded` is called before the animation starts, and `ended`
 * a short rest after an animation event.
 */
#include "battle/SceneEffect_1.h"
#include "engine/Action.h"

std::shared_ptr<SceneEffect_1> SceneEffect_1::create(int resId, SceneEffectOptions options)
{
	auto effect = std::make_shared<SceneEffect_1>(resId, std::move(options));
	effect->loadAnimate();
	return effect;
}

void SceneEffect_1::initAfterResLoaded()
{
	if(options.loaded)
		options.loaded(*this);
	// Without a named movement, Graph decides how to begin.
	if(options.movement.empty())
		Graph::initAfterResLoaded();
	else
		runAnimation(options.movement);
}

void SceneEffect_1::animationHandler(const std::string &)
{
	run(sequence(wait(EFFECT_REST), call([this] {
					 // If `removes` is false, the effect stays in the scene, but `ended` is still
					 // called.
					 if(options.removes)
						 remove();
					 if(options.ended)
						 options.ended();
				 })));
}
