#include "features/qte/FallenReward.h"
#include "battle/show/SceneEffect.h"
#include "core/Random.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Runtime.h"
#include "engine/Sprite.h"

FallenReward::FallenReward(const char *icon, int value, Label &countLabel, Vec2 speed)
	: worth(value), counter(countLabel), speed(speed)
{
	constexpr float SCALE = 0.5f;
	addNew<Sprite>(icon).setScale(SCALE);
	enableUpdates(true);
}

void FallenReward::update(double dt)
{
	constexpr float GRAVITY = 2500; // in units per second squared
	constexpr int MIN_GROUND_HEIGHT = 20, GROUND_VARIATION = 60;
	constexpr double COLLECT_DELAY = 1; // seconds
	if(isOnGround || isCollected)
		return;

	const bool isFirstUpdate = time == 0;
	if(isFirstUpdate)
		startHeight = position().y;
	time += dt;
	const float height = startHeight + speed.y * time - GRAVITY * time * time / 2;
	// Drawn anew for each frame, so that the rewards land at different heights.
	const int groundHeight = MIN_GROUND_HEIGHT + the<ShowRandom>().fromOneTo(GROUND_VARIATION);
	if(height > groundHeight)
		return setPosition(position().x + speed.x * dt, height);

	isOnGround = true;
	run(sequence(wait(COLLECT_DELAY), call([this] { runCollectAction(); })));
}

void FallenReward::runCollectAction()
{
	constexpr int LIGHT_EFFECT = 1504;
	constexpr float RISE_HEIGHT = 100;
	constexpr double RISE_SECONDS = 0.7, FLIGHT_SECONDS = 0.3;
	if(isCollected)
		return;
	isCollected = true;
	if(worth <= 0)
		return;

	stopActions();
	counter.setText(std::to_string(std::atoi(counter.text().c_str()) + worth));

	const Vec2 counterPosition = parent()->worldToLocal(counter.localToWorld({}));
	Node &icon = *children().front();
	const auto onArrived = [this, &icon] {
		icon.setVisible(false);
		add(SceneEffect::create(LIGHT_EFFECT));
	};
	icon.run(sequence(wait(RISE_SECONDS), fadeTo(FLIGHT_SECONDS, 125)));
	run(sequence(ease(Ease::out, moveBy(RISE_SECONDS, {0, RISE_HEIGHT}), 4),
				 parallel(ease(Ease::in, moveTo(FLIGHT_SECONDS, counterPosition), 3), scaleTo(FLIGHT_SECONDS, 0.5f)),
				 call(onArrived)));
}
