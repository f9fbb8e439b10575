#pragma once
#include "core/WallClock.h"
#include "engine/Runtime.h"

// The server's calendar, for everything that opens at certain hours or is counted per day. For tests and play, a day
// can be shortened to a few minutes.
class Days {
public:
	void setDayLength(double minutes); // real minutes for each day from now on

	std::tm date() const { return WallClock::localTime(calendarTime()); } // includes the time of day
	int dayNumber() const; // days since 1900, which began on a Monday
	double hourInRealSeconds() const;
	double realSecondsUntil(int hour, int minute = 0) const; // real seconds until this time of day comes next

private:
	double calendarTime() const { return calendarStart + (the<WallClock>().now() - realStart) * speed; }

	double calendarStart = 0, realStart = 0, speed = 1;
};

// Real time, for everything that takes seconds, like fights and cooldowns.
inline double now()
{
	return the<WallClock>().now();
}
int secondsUntil(double time); // rounded up, for countdowns; 0 once the time has passed
