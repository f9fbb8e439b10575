#pragma once

// The reminders that the device may show at times of the day. There are none yet.
class PushCfg {
public:
	void load() {}
};
