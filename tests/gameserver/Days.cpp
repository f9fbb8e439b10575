/*
 * Converts between real time and a calendar that may run faster, and derives day numbers and
 * waiting times from it.
 */
#include "gameserver/Days.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr int MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
}

void Days::setDayLength(double minutes)
{
	// The calendar's current time must be computed before realStart and speed change; otherwise
	// the calendar would jump.
	const double now = the<WallClock>().now();
	calendarStart = calendarTime(now);
	realStart = now;
	// A day of 10 minutes gives 86400 / 600 = 144 calendar seconds per real second.
	speed = DAY / (minutes * MINUTE);
}

int Days::dayNumber(double time) const
{
	constexpr int DAYS_FROM_1900_TO_1970 = 25567;
	std::tm date = this->date(time);
	return DAYS_FROM_1900_TO_1970 + timegm(&date) / DAY;
}

double Days::hourInRealSeconds() const
{
	return HOUR / speed;
}

double Days::realSecondsUntil(int hour, int minute) const
{
	const std::tm date = this->date();
	const int secondsToday = (hour - date.tm_hour) * HOUR + (minute - date.tm_min) * MINUTE - date.tm_sec;
	// At exactly the requested time the result is a whole day, not 0.
	const bool isTomorrow = secondsToday <= 0;
	return (isTomorrow ? secondsToday + DAY : secondsToday) / speed;
}

int secondsUntil(double time)
{
	return std::ceil(std::max(0.0, time - now()));
}
