#pragma once
#include "core/Enums.h"
#include "engine/Label.h"
#include "engine/Sprite.h"

// A countdown in a battle. Some kinds are visible, others run in the background.
class TimerUI : public Node {
public:
	TimerUI(double seconds, TimerType::Value type, bool countsUp = false);

	void start(); // starts or resumes; does nothing if the time is over
	void pause(); // also hides the timer
	void updateView(double dt);
	double getCurTime() const { return mTimeOut - mTimeElapsed; } // seconds left

	std::function<void()> updateCB; // called each second
	std::function<void()> timeoutCB;

private:
	void createAreaTimeLimitDisplay();
	void createAssistDurationDisplay();
	void updateDisplay();

	const TimerType::Value mType;
	const double mTimeOut;
	const bool mIsCountUp; // shows the elapsed time instead of the remaining time
	double mTimeElapsed = 0;
	int mLastSecond = 0;
	bool mStarted = false;
	Label *mTimerLabel = nullptr;
	Sprite *tens = nullptr, *ones = nullptr;
};
