/*
 * Repeats the arrow without end, since each replay of the default movement leads back to
 * animationHandler().
 */
#include "battle/show/GogoEffect.h"
#include "engine/Action.h"

std::shared_ptr<GogoEffect> GogoEffect::create(int resId)
{
	auto effect = std::make_shared<GogoEffect>(resId);
	effect->loadAnimate();
	return effect;
}

void GogoEffect::animationHandler(const std::string &)
{
	setVisible(false);
	run(sequence(wait(1), show(), call([this] { runDefaultAnimation(); })));
}
