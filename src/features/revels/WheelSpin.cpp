#include "features/revels/WheelSpin.h"
#include <cmath>

WheelSpin::WheelSpin(float from, int field) : at(from), end((field - 1) * FIELD) {}

int WheelSpin::fieldAt(float degrees)
{
	const int field = std::lround(degrees / FIELD) % FIELDS;
	return (field + FIELDS) % FIELDS + 1;
}

bool WheelSpin::tick(double seconds)
{
	constexpr double FAST = 1, SLOWER = 2, CREEPS = 2.9;
	constexpr float MOST = 50, LEAST = 5; // degrees per tick
	passed += seconds;
	if(passed < FAST)
		by += MOST * seconds;
	else if(passed > FAST && passed < SLOWER)
		by = MOST;
	else if(passed > SLOWER && passed < CREEPS)
		by -= MOST * seconds;
	else if(passed > CREEPS)
		by = LEAST;
	if(passed > CREEPS && std::abs(std::remainder(at - end, 360.0f)) < LEAST) {
		at = end;
		return false;
	}
	at = std::fmod(at + by, 360.0f);
	return true;
}
