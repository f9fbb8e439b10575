#include "features/revels/WheelSpin.h"
#include <cmath>

WheelSpin::WheelSpin(float from, int field) : angle(from), endAngle((field - 1) * FIELD) {}

int WheelSpin::getFieldAt(float degrees)
{
	const int field = std::lround(degrees / FIELD) % FIELDS;
	return (field + FIELDS) % FIELDS + 1;
}

bool WheelSpin::tick(double seconds)
{
	constexpr double FAST = 1, SLOWER = 2, CREEPS = 2.9;
	constexpr float MOST = 50, LEAST = 5; // degrees per tick
	secondsPassed += seconds;
	if(secondsPassed < FAST)
		lastStep += MOST * seconds;
	else if(secondsPassed > FAST && secondsPassed < SLOWER)
		lastStep = MOST;
	else if(secondsPassed > SLOWER && secondsPassed < CREEPS)
		lastStep -= MOST * seconds;
	else if(secondsPassed > CREEPS)
		lastStep = LEAST;
	if(secondsPassed > CREEPS && std::abs(std::remainder(angle - endAngle, 360.0f)) < LEAST) {
		angle = endAngle;
		return false;
	}
	angle = std::fmod(angle + lastStep, 360.0f);
	return true;
}
