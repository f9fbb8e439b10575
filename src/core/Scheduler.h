#pragma once
#include "engine/Runtime.h"
#include "engine/Timers.h"

// One-shot calls in engine time. They outlive every screen and can't be taken back, so the callee looks whether what it
// was meant for is still there.
class Scheduler {
public:
	void delayCall(std::function<void()> call, double delay) { the<Timers>().after(delay, std::move(call)); }
	void scheduleOnce(std::function<void()> call) { delayCall(std::move(call), 0.2); }
};
