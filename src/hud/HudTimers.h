#pragma once
#include "hud/TimerUI.h"
#include <array>

// The battle's countdowns, one of each kind; a new one takes the place of the old. They outlive the HUDs.
class HudTimers {
public:
	using Call = std::function<void()>;

	TimerUI *getTimerUIByType(TimerType::Value type) const;
	// Stands still until it is started.
	TimerUI &make(TimerType::Value type, double seconds, Call timeout);
	void startTimer(TimerType::Value type);
	void clearTimer(TimerType::Value type); // its time-out is not called
	void pauseAllTimers();
	void startAllTimers();

	// These run at once, when there is a time above 0.
	void startAreaPassTimer(double seconds, Call timeout);
	void startMonWaveTimer(double seconds, Call timeout);
	// How long an assistant stays. The one before leaves now; without a time the timer just goes.
	void updateAssistDurationTimer(double seconds, Call timeout);

	void updateView(double dt);

private:
	std::array<std::shared_ptr<TimerUI>, TimerType::eTimerTotal> timers;
};
