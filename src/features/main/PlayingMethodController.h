#pragma once
#include <map>

// How often each mode of play can still be played today, by FunctionIDS, as the server counts it.
class PlayingMethodController {
public:
	void start();
	void requestTimes(); // ON_CHECK_FUNCTION_NOTICE_UPDATE follows

	const std::map<int, int> &getTimesInfo() const { return times; }
	int timesLeft(int function) const; // 0 when the server never spoke of it

	// Which of its lists the hub of the modes shows: 1 to play, 2 to fight.
	void setCurrentType(int kind) { currentType = kind; }
	int getCurrentType() const { return currentType; }

private:
	std::map<int, int> times;
	int currentType = 1;
};
