/*
 * Plays a movement chosen by name as soon as the resource has loaded, or leaves the choice to
 * SceneEffect if the name is empty, and passes `removes` to leaveSoon at the end.
 */
#include "battle/show/SceneEffect_1.h"

std::shared_ptr<SceneEffect_1> SceneEffect_1::create(int resId, SceneEffectOptions options)
{
	auto effect = std::make_shared<SceneEffect_1>(resId, std::move(options));
	effect->loadAnimate();
	return effect;
}

SceneEffect_1::SceneEffect_1(int resId, SceneEffectOptions given) : SceneEffect(resId), options(std::move(given))
{
	ended = options.ended;
}

void SceneEffect_1::initAfterResLoaded()
{
	if(options.loaded)
		options.loaded(*this);
	if(options.movement.empty())
		SceneEffect::initAfterResLoaded();
	else
		runAnimation(options.movement);
}

void SceneEffect_1::animationHandler(const std::string &)
{
	leaveSoon(options.removes);
}
