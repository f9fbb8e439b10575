#pragma once
#include <map>

// Stores how often each game mode can still be played today, as reported by the server. The key is the mode's id in
// FunctionIDS.
class PlayingMethodController {
public:
	void start();
	void requestTimes(); // the reply triggers ON_CHECK_FUNCTION_NOTICE_UPDATE

	const std::map<int, int> &getTimesInfo() const { return times; }
	int getTimesLeft(int functionId) const; // 0 if the server has sent no number

	// The list that PlayingMethod shows: 1 for competitions, 2 for adventures.
	void setCurrentType(int kind) { currentType = kind; }
	int getCurrentType() const { return currentType; }

private:
	std::map<int, int> times;
	int currentType = 1;
};
