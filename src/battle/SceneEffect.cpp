/*
 * Plays an animation in the scene once and then removes itself and calls back. An effect that
 * waits stays hidden and paused after loading until start is called.
 */
#include "battle/SceneEffect.h"
#include "engine/Action.h"

std::shared_ptr<SceneEffect> SceneEffect::create(int resId, std::function<void()> ended, bool waits)
{
	auto effect = std::make_shared<SceneEffect>(resId);
	effect->mSceneEffectCallback = std::move(ended);
	// Set before loadAnimate, since initAfterResLoaded depends on it.
	effect->mWaitForState = waits;
	effect->loadAnimate();
	return effect;
}

void SceneEffect::start()
{
	setVisible(true);
	runDefaultAnimation();
}

void SceneEffect::initAfterResLoaded()
{
	if(!mWaitForState)
		return Graph::initAfterResLoaded();
	setVisible(false);
	pauseAnimation();
}

void SceneEffect::animationHandler(const std::string &)
{
	leaveSoon();
}

void SceneEffect::leaveSoon()
{
	run(sequence(wait(EFFECT_REST), call([this] {
					 // The effect has left the scene before the callback runs.
					 remove();
					 if(mSceneEffectCallback)
						 mSceneEffectCallback();
				 })));
}
