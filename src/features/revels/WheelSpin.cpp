/*
 * Computes the pointer's angle from a step that grows, holds, shrinks, and stays at 5 degrees
 * until the field is near. The step is per tick, so the speed depends on how often tick() is
 * called.
 */
#include "features/revels/WheelSpin.h"
#include <cmath>

WheelSpin::WheelSpin(float from, int field) : angle(from), endAngle((field - 1) * FIELD) {}

int WheelSpin::getFieldAt(float degrees)
{
	// 100 degrees give field 3, and 350 round up to 8, which wraps to field 1.
	const int field = std::lround(degrees / FIELD) % FIELDS;
	return (field + FIELDS) % FIELDS + 1;
}

bool WheelSpin::tick(double seconds)
{
	constexpr double ACCELERATION_END = 1, FULL_SPEED_END = 2, BRAKING_END = 2.9; // seconds since the start
	constexpr float MAX_STEP = 50, MIN_STEP = 5; // degrees per tick

	secondsPassed += seconds;
	if(secondsPassed < ACCELERATION_END)
		lastStep += MAX_STEP * seconds;
	else if(secondsPassed > ACCELERATION_END && secondsPassed < FULL_SPEED_END)
		lastStep = MAX_STEP;
	else if(secondsPassed > FULL_SPEED_END && secondsPassed < BRAKING_END)
		lastStep -= MAX_STEP * seconds;
	else if(secondsPassed > BRAKING_END)
		lastStep = MIN_STEP;

	// Measured the shorter way round, so 358 degrees are 2 from field 1. A step of 5 can't jump
	// over this window, which is almost 10 wide.
	const float degreesToEnd = std::abs(std::remainder(angle - endAngle, 360.0f));
	if(secondsPassed > BRAKING_END && degreesToEnd < MIN_STEP) {
		angle = endAngle;
		return false;
	}
	angle = std::fmod(angle + lastStep, 360.0f);
	return true;
}
