/*
 * Plays one word as a movement of its figure and removes itself afterwards.
 */
#include "battle/show/BattleWordEffect.h"
#include "engine/Action.h"

std::shared_ptr<BattleWordEffect> BattleWordEffect::create(int resId)
{
	auto effect = std::make_shared<BattleWordEffect>(resId);
	effect->setVisible(false);
	effect->loadAnimate();
	return effect;
}

void BattleWordEffect::checkPlay(const std::string &word)
{
	// Before the load, checkAnimation() accepts every word; runAnimation() then stores it for
	// showFigure().
	if(!checkAnimation(word))
		return remove();
	setVisible(true);
	runAnimation(word);
}

void BattleWordEffect::animationHandler(const std::string &)
{
	constexpr double LAST_PICTURE_SECONDS = 0.6;
	run(sequence(wait(LAST_PICTURE_SECONDS), removeSelf()));
}
