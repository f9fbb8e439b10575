#include "battle/show/SceneEffect.h"
#include "engine/Action.h"

namespace {
constexpr double REST = 0.1; // seconds from the end of the movement until it goes
}

std::shared_ptr<SceneEffect> SceneEffect::create(int resId, std::function<void()> ended, bool waits)
{
	auto effect = std::make_shared<SceneEffect>(resId);
	effect->ended = std::move(ended);
	effect->waits = waits;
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
	if(!waits)
		return Graph::initAfterResLoaded();
	setVisible(false);
	pauseAnimation();
}

void SceneEffect::animationHandler(const std::string &)
{
	leaveSoon();
}

void SceneEffect::leaveSoon(bool removes)
{
	run(sequence(wait(REST), call([=, this] {
					 if(removes)
						 remove();
					 if(ended)
						 ended();
				 })));
}
