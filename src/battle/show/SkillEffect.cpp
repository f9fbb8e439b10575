#include "battle/show/SkillEffect.h"

namespace {
std::string nameOf(int movement)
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

SkillEffect::SkillEffect(int resId, SkillEffectOptions options)
	: SceneEffect(resId, {.removes = options.removes, .waits = options.waits && !options.movement}),
	  hides(options.hides)
{
	if(options.movement)
		curMovement = nameOf(*options.movement);
}

void SkillEffect::replay(std::optional<int> movement)
{
	if(!isResLoaded())
		return;
	setVisible(true);
	if(movement && checkAnimation(nameOf(*movement)))
		restartAnimation(nameOf(*movement));
	else
		runDefaultAnimation();
}

void SkillEffect::animationHandler(const std::string &movement)
{
	if(options.removes)
		SceneEffect::animationHandler(movement);
	else if(hides)
		setVisible(false);
}
