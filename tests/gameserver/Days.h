#pragma once
#include "core/WallClock.h"
#include "engine/Runtime.h"

// The server's calendar, for everything that opens at certain hours or is counted per day. For tests and play, a day
// can be shortened to a few minutes.
class Days {
public:
	void last(double minutes); // length of each day from now on

	std::tm date() const { return WallClock::localTime(now()); } // includes the time of day
	int today() const; // days since 1900, which began on a Monday
	double hour() const; // length of an hour in real seconds
	double until(int hour, int minute = 0) const; // real seconds until this time of day comes next

private:
	double now() const { return begin + (the<WallClock>().now() - since) * pace; }

	double begin = 0, since = 0, pace = 1;
};

// Real time, for everything that takes seconds, like fights and cooldowns.
inline double now()
{
	return the<WallClock>().now();
}
int secondsUntil(double time); // rounded up, for countdowns; 0 once the time has passed
