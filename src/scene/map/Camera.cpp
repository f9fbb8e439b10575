/*
 * Keeps a position and moves it towards the target by a share of the distance, by a fixed step or
 * at once.
 */
#include "scene/map/Camera.h"
#include <cmath>

namespace {
// With eSlowDown, the view moves by a share of the remaining distance.
constexpr double SHARE_PER_SECOND = 2, MAX_SHARE_PER_FRAME = 0.5;

float stepTowards(float from, float to, float step)
{
	if(std::abs(to - from) <= step)
		return to;
	return from + std::copysign(step, to - from);
}
}

Vec2 Camera::moveTowards(Vec2 target, double dt)
{
	switch(motion) {
	case Motion::eSlowDown: {
		// A frame of 0.1 seconds covers a fifth of the distance. The limit keeps a long frame from
		// passing the target.
		const float share = std::min(SHARE_PER_SECOND * dt, MAX_SHARE_PER_FRAME);
		at = at + (target - at) * share;
		break;
	}
	case Motion::eLinear: {
		const float step = dt * linearSpeed;
		at = {stepTowards(at.x, target.x, step), stepTowards(at.y, target.y, step)};
		break;
	}
	case Motion::eNone:
		at = target;
		motion = Motion::eSlowDown;
		break;
	}
	return at;
}
