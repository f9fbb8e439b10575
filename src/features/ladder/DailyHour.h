#pragma once
#include "core/TimeLeft.h"

// Until it is this hour of the day at the device, 1 to 24. Nothing is left at the hour itself; a day at midnight.
inline TimeLeft timeUntil(int hour)
{
	constexpr int MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
	const std::tm now = the<WallClock>().local();
	const int left = (hour - now.tm_hour) * HOUR - now.tm_min * MINUTE - now.tm_sec;
	return TimeLeft(left < 0 ? left + DAY : left);
}
