#include "battle/show/SceneEffect.h"
#include "engine/Action.h"
#include "engine/Signal.h"

namespace {
constexpr double REST = 0.1; // seconds from the end of the movement until it goes
}

std::shared_ptr<SceneEffect> SceneEffect::create(int resId, SceneEffectOptions options)
{
	auto effect = std::make_shared<SceneEffect>(resId, std::move(options));
	effect->loadAnimate();
	return effect;
}

SceneEffect::SceneEffect(int resId, SceneEffectOptions options) : Graph(resId), options(std::move(options)) {}

void SceneEffect::start()
{
	setVisible(true);
	runDefaultAnimation();
}

void SceneEffect::initAfterResLoaded()
{
	fire(options.loaded, *this);
	if(!options.movement.empty())
		return runAnimation(options.movement);
	if(!options.waits)
		return Graph::initAfterResLoaded();
	setVisible(false);
	pauseAnimation();
}

void SceneEffect::animationHandler(const std::string &)
{
	run(sequence(wait(REST), call([this] {
					 if(options.removes)
						 remove();
					 fire(options.ended);
				 })));
}
