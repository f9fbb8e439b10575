/*
 * Hops from place to place after an interval that shrinks from 0.3 seconds to 0.01, holds, and
 * grows back, and tells on each tick whether the light rested, hopped or arrived.
 */
#include "features/revels/WishLight.h"

WishLight::Step WishLight::tick(double seconds)
{
	constexpr double ACCELERATION_END = 1, FULL_SPEED_END = 2, EARLIEST_END = 3; // seconds since the start
	constexpr double MIN_INTERVAL = 0.01, MAX_INTERVAL = 0.3; // seconds that the light stays at a place

	secondsPassed += seconds;
	if(secondsPassed < ACCELERATION_END && interval > MIN_INTERVAL)
		interval -= MAX_INTERVAL * seconds;
	else if(secondsPassed > ACCELERATION_END && secondsPassed < FULL_SPEED_END)
		interval = MIN_INTERVAL;
	else if(secondsPassed > FULL_SPEED_END && interval < MAX_INTERVAL)
		interval += MAX_INTERVAL * seconds;

	secondsAtPlace += seconds;
	if(secondsAtPlace < interval)
		return rests;
	secondsAtPlace = 0;
	currentPlace = currentPlace % PLACES + 1;

	// Checked just after a hop, so the slow light may need up to eight more hops. The target must
	// be 1 to 8, or `stays` is never returned.
	const bool hasSlowedDown = secondsPassed > EARLIEST_END && interval >= MAX_INTERVAL;
	return hasSlowedDown && currentPlace == target ? stays : hops;
}
