#include "features/qte/FallenReward.h"
#include "battle/show/SceneEffect.h"
#include "core/Random.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Runtime.h"
#include "engine/Sprite.h"
#include <utility>

FallenReward::FallenReward(const char *icon, int value, Label &countLabel, Vec2 speed)
	: worth(value), counter(countLabel), speed(speed)
{
	constexpr float SCALE = 0.5f;
	addNew<Sprite>(icon).setScale(SCALE);
	enableUpdates(true);
}

void FallenReward::update(double dt)
{
	constexpr float FALLS = 2500; // acceleration, in units per second squared
	constexpr int FLOOR = 20, UNEVEN = 60;
	constexpr double LIES = 1;
	if(isOnGround || isCollected)
		return;
	if(time == 0)
		startHeight = position().y;
	time += dt;
	const float height = startHeight + speed.y * time - FALLS * time * time / 2;
	if(height > FLOOR + the<ShowRandom>().fromOneTo(UNEVEN))
		return setPosition(position().x + speed.x * dt, height);
	isOnGround = true;
	run(sequence(wait(LIES), call([this] { runCollectAction(); })));
}

void FallenReward::runCollectAction()
{
	constexpr int LIGHT = 1504; // id of an effect
	constexpr float RISES = 100;
	constexpr double UP = 0.7, OVER = 0.3;
	if(std::exchange(isCollected, true) || worth <= 0)
		return;
	stopActions();
	counter.setText(std::to_string(std::atoi(counter.text().c_str()) + worth));
	const Vec2 there = parent()->worldToLocal(counter.localToWorld({}));
	Node &icon = *children().front();
	icon.run(sequence(wait(UP), fadeTo(OVER, 125)));
	run(sequence(ease(Ease::out, moveBy(UP, {0, RISES}), 4),
				 parallel(ease(Ease::in, moveTo(OVER, there), 3), scaleTo(OVER, 0.5f)), call([this, &icon] {
					 icon.setVisible(false);
					 add(SceneEffect::create(LIGHT));
				 })));
}
