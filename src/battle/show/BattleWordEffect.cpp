#include "battle/show/BattleWordEffect.h"
#include "engine/Action.h"

namespace {
constexpr double SHOWN_ON = 0.6; // seconds that the last picture stays
}

std::shared_ptr<BattleWordEffect> BattleWordEffect::create(int resId)
{
	auto effect = std::make_shared<BattleWordEffect>(resId);
	effect->setVisible(false);
	effect->loadAnimate();
	return effect;
}

void BattleWordEffect::checkPlay(const std::string &word)
{
	if(!checkAnimation(word))
		return remove();
	setVisible(true);
	runAnimation(word);
}

void BattleWordEffect::animationHandler(const std::string &)
{
	run(sequence(wait(SHOWN_ON), removeSelf()));
}
