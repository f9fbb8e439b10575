#include "features/hunt/HuntBow.h"
#include "engine/Action.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include <cmath>
#include <numbers>

namespace {
// GRIP: height of the bow on the screen. FOLLOWS: how far the bow follows the sight sideways, as a factor. FARTHEST:
// the largest angle, in degrees.
constexpr float GRIP = 62, FOLLOWS = 0.8f, FARTHEST = 24;
// In seconds. FLIGHT: how long an arrow flies. DRAWN_AGAIN: time after a shot until the next arrow is ready.
constexpr double FLIGHT = 0.07, DRAWN_AGAIN = 0.1;
}

HuntBow::HuntBow()
{
	setPosition(the<Theatre>().visibleSize().width / 2, GRIP);
	addNew<Sprite>("hunt_bow.png");
	arrow = &addNew<Sprite>("hunt_arrow.png");
}

void HuntBow::aimAt(Vec2 target)
{
	const float middle = the<Theatre>().visibleSize().width / 2, x = middle + FOLLOWS * (target.x - middle);
	const float degrees = std::atan2(target.x - x, std::max(1.0f, target.y - GRIP)) * 180 / std::numbers::pi_v<float>;
	setPosition(x, GRIP);
	setRotation(std::clamp(degrees, -FARTHEST, FARTHEST));
}

void HuntBow::shootAt(Vec2 target)
{
	constexpr float FAR = 0.3f, RECOIL = 14;
	aimAt(target);
	auto &flies = parent()->addNew<Sprite>("hunt_arrow.png");
	flies.setPosition(position());
	flies.setRotation(rotation());
	flies.run(sequence(parallel(moveTo(FLIGHT, target), scaleTo(FLIGHT, FAR)), removeSelf()));
	arrow->stopActions();
	arrow->setVisible(false);
	arrow->setY(-RECOIL);
	arrow->run(sequence(wait(DRAWN_AGAIN / 2), ::show(), moveTo(DRAWN_AGAIN / 2, {})));
}
