#pragma once
#include "core/Enums.h"
#include "engine/Label.h"
#include "engine/Sprite.h"

// A battle's countdown. Some kinds show it, the others are only waited for.
class TimerUI : public Node {
public:
	TimerUI(double seconds, TimerType::Value type, bool countsUp = false);

	void start(); // or go on; one whose time is out stays stopped
	void pause(); // hides it too
	void updateView(double dt);
	double getCurTime() const { return mTimeOut - mTimeElapsed; } // seconds left

	std::function<void()> updateCB; // each second
	std::function<void()> timeoutCB; // once

private:
	void showAreaTime();
	void showCaption();
	void updateDisplay();

	const TimerType::Value mType;
	const double mTimeOut;
	const bool mIsCountUp; // tells what is over, not what is left
	double mTimeElapsed = 0;
	int mLastSecond = 0;
	bool mStarted = false;
	Label *mTimerLabel = nullptr;
	Sprite *tens = nullptr, *ones = nullptr;
};
