#pragma once
#include "core/TimeLeft.h"

// The time until this hour of the day (1 to 24) on the device's clock. Exactly at this hour the result is 0, except at
// midnight: then it is a whole day.
inline TimeLeft timeUntilHour(int hour)
{
	constexpr int MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR; // in seconds
	const std::tm now = the<WallClock>().localTime();
	int seconds = (hour - now.tm_hour) * HOUR - now.tm_min * MINUTE - now.tm_sec;
	if(seconds < 0)
		seconds += DAY;
	return TimeLeft(seconds);
}
