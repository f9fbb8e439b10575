/*
 * Aims the bow by moving it sideways and turning it, and shoots by sending a separate arrow to the
 * target. The arrow on the bow only hides and slides back into place to show reloading.
 */
#include "features/hunt/HuntBow.h"
#include "engine/Action.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include <cmath>
#include <numbers>

namespace {
constexpr float BOW_Y = 62;
constexpr float FOLLOWING_SHARE = 0.8f; // how far the bow follows the sight sideways
constexpr float MAX_ANGLE = 24; // in degrees
constexpr double FLIGHT_SECONDS = 0.07;
constexpr double RELOAD_SECONDS = 0.1;
}

HuntBow::HuntBow()
{
	setPosition(the<Theatre>().visibleSize().width / 2, BOW_Y);
	addNew<Sprite>("hunt_bow.png");
	arrow = &addNew<Sprite>("hunt_arrow.png");
}

void HuntBow::aimAt(Vec2 target)
{
	const float middle = the<Theatre>().visibleSize().width / 2;
	// On a screen 1000 wide, a target at x = 1000 moves the bow to 500 + 0.8 * 500 = 900. Turning
	// covers the remaining 100.
	const float x = middle + FOLLOWING_SHARE * (target.x - middle);
	// At least 1, so that a target level with or below the bow doesn't turn it downwards.
	const float height = std::max(1.0f, target.y - BOW_Y);
	const float degrees = std::atan2(target.x - x, height) * 180 / std::numbers::pi_v<float>;
	setPosition(x, BOW_Y);
	setRotation(std::clamp(degrees, -MAX_ANGLE, MAX_ANGLE));
}

void HuntBow::shootAt(Vec2 target)
{
	constexpr float SCALE_AT_TARGET = 0.3f, RECOIL = 14;
	aimAt(target);
	// Added to the parent, because the target is in its coordinates and the arrow must not follow
	// the bow's later moves.
	auto &flyingArrow = parent()->addNew<Sprite>("hunt_arrow.png");
	flyingArrow.setPosition(position());
	flyingArrow.setRotation(rotation());
	flyingArrow.run(
		sequence(parallel(moveTo(FLIGHT_SECONDS, target), scaleTo(FLIGHT_SECONDS, SCALE_AT_TARGET)), removeSelf()));

	// A reload still running from the previous shot would otherwise show the arrow too early.
	arrow->stopActions();
	arrow->setVisible(false);
	arrow->setY(-RECOIL);
	arrow->run(sequence(wait(RELOAD_SECONDS / 2), ::show(), moveTo(RELOAD_SECONDS / 2, {})));
}
