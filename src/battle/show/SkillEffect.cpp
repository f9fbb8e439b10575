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
	: SceneEffect(resId), removes(options.removes), hides(options.hides)
{
	if(options.movement)
		curMovement = nameOf(*options.movement);
	else
		waits = options.waits;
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

void SkillEffect::animationHandler(const std::string &)
{
	if(removes)
		leaveSoon();
	else if(hides)
		setVisible(false);
}
