#pragma once
#include "core/WallClock.h"
#include "engine/Runtime.h"

// A remaining time that the server has sent. The time keeps running, so `seconds` is always up to date.
class TimeLeft {
public:
	TimeLeft() = default;
	explicit TimeLeft(double seconds) : end(the<WallClock>().steadySeconds() + seconds) {}

	double seconds() const { return std::max(0.0, end - the<WallClock>().steadySeconds()); }

private:
	double end = 0;
};
