#pragma once
#include "core/GameClock.h"
#include "engine/Runtime.h"
#include <algorithm>
#include <limits>

// The time until which a lock or a protection holds, on the game clock. A later, shorter one never cuts it short.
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
