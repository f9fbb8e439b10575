#include "scene/map/Camera.h"
#include <cmath>

namespace {
// With eSlowDown, the speed per second is PULL times the remaining distance. In one frame, the view moves at most MOST
// times that distance.
constexpr double PULL = 2, MOST = 0.5;

float stepTo(float from, float to, float step)
{
	return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}
}

Vec2 Camera::moveTowards(Vec2 target, double dt)
{
	switch(motion) {
	case Motion::eSlowDown: at = at + (target - at) * float(std::min(PULL * dt, MOST)); break;
	case Motion::eLinear: {
		const float step = dt * linearSpeed;
		at = {stepTo(at.x, target.x, step), stepTo(at.y, target.y, step)};
		break;
	}
	case Motion::eNone: at = target; motion = Motion::eSlowDown;
	}
	return at;
}
