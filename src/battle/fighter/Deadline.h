#pragma once
#include "core/GameClock.h"
#include "engine/Runtime.h"
#include <algorithm>
#include <limits>

// The end of a lock or a protection, on the game clock. `ensureSecondsLeft` never makes it end earlier.
class Deadline {
public:
	static constexpr double FOREVER = std::numeric_limits<double>::infinity();

	bool isRunning() const { return now() < end; }
	void ensureSecondsLeft(double seconds) { end = std::max(end, now() + seconds); }
	void clear() { end = 0; }

	static double now() { return the<GameClock>().timeSinceAppStart(); }

private:
	double end = 0;
};
