#pragma once
#include "core/GameClock.h"
#include "engine/Runtime.h"
#include <algorithm>
#include <limits>

// Until when something holds, a lock or a protection, on the game clock. It can only be put off: a short one that comes
// later never cuts a long one.
class Deadline {
public:
	static constexpr double FOREVER = std::numeric_limits<double>::infinity();

	bool running() const { return now() < end; }
	void extend(double seconds) { end = std::max(end, now() + seconds); }
	void clear() { end = 0; }

	static double now() { return the<GameClock>().timeSinceAppStart(); }

private:
	double end = 0;
};
