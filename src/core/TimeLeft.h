#pragma once
#include "core/WallClock.h"
#include "engine/Runtime.h"

// What the server said remains of something, and when it said so: right whenever somebody looks.
class TimeLeft {
public:
	TimeLeft() = default;
	explicit TimeLeft(double seconds) : end(the<WallClock>().passed() + seconds) {}

	double seconds() const { return std::max(0.0, end - the<WallClock>().passed()); }

private:
	double end = 0;
};
