/*
 * Plays movements by number and afterwards removes the effect, hides it until the next replay, or
 * keeps its last picture.
 */
#include "battle/show/SkillEffect.h"

namespace {
std::string getMovementName(int movement)
{
	return "effect" + std::to_string(movement);
}
}

std::shared_ptr<SkillEffect> SkillEffect::create(int resId, SkillEffectOptions options)
{
	auto effect = std::make_shared<SkillEffect>(resId, options);
	effect->loadAnimate();
	return effect;
}

// The base options get no movement, so SceneEffect would obey startsHidden; it is therefore
// switched off here if a movement is given.
SkillEffect::SkillEffect(int resId, SkillEffectOptions options)
	: SceneEffect(resId, {.removes = options.removes, .startsHidden = options.startsHidden && !options.movement}),
	  hidesAfterwards(options.hidesAfterwards)
{
	if(options.movement)
		curMovement = getMovementName(*options.movement);
}

void SkillEffect::replay(std::optional<int> movement)
{
	if(!isResLoaded())
		return;
	setVisible(true);
	// A number whose movement the resource lacks falls back to the default animation.
	if(movement && checkAnimation(getMovementName(*movement)))
		restartAnimation(getMovementName(*movement));
	else
		runDefaultAnimation();
}

void SkillEffect::animationHandler(const std::string &movement)
{
	if(options.removes)
		SceneEffect::animationHandler(movement);
	else if(hidesAfterwards)
		setVisible(false);
}
