#pragma once
#include "hud/TimerUI.h"
#include <array>

// The countdowns of a battle, at most one of each kind: a new one replaces the old one. They outlive the HUDs.
class HudTimers {
public:
	using Call = std::function<void()>;

	TimerUI *getTimerUIByType(TimerType::Value type) const;
	// Creates a timer that waits for `startTimer`.
	TimerUI &createTimer(TimerType::Value type, double seconds, Call onTimeout);
	// The same for a timer that disappears when the time is over, before `onTimeout` is called.
	TimerUI &createSelfRemovingTimer(TimerType::Value type, double seconds, Call onTimeout);
	void startTimer(TimerType::Value type);
	void clearTimer(TimerType::Value type); // without calling its timeout callback
	void pauseAllTimers();
	void startAllTimers();

	// These two start at once. They do nothing if `seconds` is 0.
	void startAreaPassTimer(double seconds, Call onTimeout);
	void startMonWaveTimer(double seconds, Call onTimeout);
	// Sets how long an assistant stays. The previous assistant leaves now. If `seconds` is 0, the previous timer is
	// only removed, and nobody leaves.
	void updateAssistDurationTimer(double seconds, Call onTimeout);

	void updateView(double dt);

private:
	std::array<std::shared_ptr<TimerUI>, TimerType::eTimerTotal> timers;
};
