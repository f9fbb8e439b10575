/*
 * Plays a movement of a resource and then removes the effect or lets it stay. After loading,
 * initAfterResLoaded chooses how to begin, and animationHandler deals with the end after a short
 * wait. Two helpers build on the same resources: one measures a movement without an effect, the
 * other sends a light along a curve.
 */
#include "battle/show/SceneEffect.h"
#include "config/tables/ResCfg.h"
#include "core/Enums.h"
#include "engine/Action.h"
#include "engine/Armature.h"
#include "engine/Errors.h"
#include "engine/Signal.h"

std::shared_ptr<SceneEffect> SceneEffect::create(int resId, SceneEffectOptions options)
{
	// Loading has to follow construction, since a virtual call from a base constructor wouldn't
	// reach the override of initAfterResLoaded.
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
	// The callback comes first, so it can still adjust the effect before a movement starts.
	callIfSet(options.onLoaded, *this);
	if(!options.movement.empty())
		return runAnimation(options.movement);
	if(!options.startsHidden)
		return Graph::initAfterResLoaded();
	setVisible(false);
	pauseAnimation();
}

void SceneEffect::animationHandler(const std::string &)
{
	constexpr double SECONDS_AFTER_MOVEMENT = 0.1;
	const auto end = [this] {
		if(options.removes)
			remove();
		callIfSet(options.onEnded);
	};
	run(sequence(wait(SECONDS_AFTER_MOVEMENT), call(end)));
}

double resourceMovementSeconds(int resId, const std::string &movement)
{
	const ResRow *res = the<ResCfg>().get(resId);
	// A missing row and an empty path give 0 before a file is loaded.
	if(!res || res->mPath.empty())
		return 0;
	auto &files = the<Armatures>();
	callSafely([&] { files.load(res->mPath); });
	const ArmatureDataPtr data = files.data(res->mPath);
	const auto *found = data->findMovement(movement);
	return found ? found->length : 0;
}

std::shared_ptr<SceneEffect> createFlyingLight(Vec2 from, Vec2 via, Vec2 to, std::function<void()> onArrived)
{
	constexpr double FLIGHT_SECONDS = 0.6;
	constexpr Vec2 DIP{0, -40}; // the light first flies down a little
	// With `removes`, the light could vanish 0.1 s after "effect1", in the middle of its flight.
	const auto light = SceneEffect::create(AutoCollectResId, {.removes = false, .movement = "effect1"});
	light->setPosition(from);

	// onArrived is called when the burst begins, not when it is over. The light is captured by
	// reference because a shared pointer in its own action would keep it alive.
	const auto end = [&light = *light, onArrived = std::move(onArrived)] {
		light.runAnimation("effect2");
		light.run(sequence(wait(light.movementSeconds("effect2")), removeSelf()));
		callIfSet(onArrived);
	};
	light->run(sequence(curveTo(FLIGHT_SECONDS, from + DIP, via, to), call(end)));
	return light;
}
