#pragma once
#include "engine/Runtime.h"
#include "engine/Timers.h"

// Delayed calls in engine time. They can't be cancelled and don't end with a screen, so each callback has to check
// whether its target still exists.
class Scheduler {
public:
	void delayCall(std::function<void()> call, double delay) { the<Timers>().after(delay, std::move(call)); }
	void scheduleOnce(std::function<void()> call) { delayCall(std::move(call), 0.2); }
};
