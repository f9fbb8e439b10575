#pragma once
#include "core/WallClock.h"
#include "engine/Runtime.h"

// The calendar of the server's world, for what opens by day and hour or is counted by the day:
// the<Days>().date().tm_wday. Its days may pass in minutes.
class Days {
public:
	void last(double minutes); // each, from now on

	std::tm date() const { return WallClock::local(now()); } // and the hour
	int today() const; // days since 1900, which began on a Monday
	double hour() const; // how long it lasts: real seconds, as the next one
	double until(int hour, int minute = 0) const; // it is so late again, as a client counts it down

private:
	double now() const { return begin + (the<WallClock>().now() - since) * pace; }

	double begin = 0, since = 0, pace = 1;
};

// Whatever is a matter of seconds, as a fight or a rest, goes by the real ones.
inline double now()
{
	return the<WallClock>().now();
}
int secondsUntil(double time); // whole ones, as a client counts them down; 0 when it has passed
