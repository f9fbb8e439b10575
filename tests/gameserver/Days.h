#pragma once
#include "core/WallClock.h"
#include "engine/Runtime.h"

// The server's calendar, for everything that opens at certain hours or is counted per day. For tests and play, a day
// can be shortened to a few minutes.
class Days {
public:
	void setDayLength(double minutes); // real minutes for each day from now on

	std::tm date() const { return date(the<WallClock>().now()); } // includes the time of day
	int dayNumber() const { return dayNumber(the<WallClock>().now()); } // days since 1900, which began on a Monday
	int dayNumber(double time) const; // the day at this time on the wall clock
	double hourInRealSeconds() const;
	double realSecondsUntil(int hour, int minute = 0) const; // real seconds until this time of day comes next

private:
	std::tm date(double time) const { return WallClock::localTime(calendarTime(time)); }
	double calendarTime(double time) const { return calendarStart + (time - realStart) * speed; }

	double calendarStart = 0, realStart = 0, speed = 1;
};

// Real time, for everything that takes seconds, like fights and cooldowns.
inline double now()
{
	return the<WallClock>().now();
}
int secondsUntil(double time); // rounded up, for countdowns; 0 once the time has passed
