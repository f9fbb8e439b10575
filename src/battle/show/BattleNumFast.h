#pragma once
#include "engine/Node.h"
#include <cstdint>

class Sprite;

// A painted number of fixed columns, for counters that change often. It stands round its place.
class BattleNumFast : public Node {
public:
	BattleNumFast(int resId, int columns, const std::string &color, float overlap = 8); // the resource of the digits

	void setBattleNumber(int64_t number); // its last digits, when there are more than columns
	float totalWidth = 0, height = 0;

protected:
	std::string mColor;
	Node &mDigitParent;

private:
	std::vector<Sprite *> digitTbl; // the rightmost first
};

// Counts the blows of a combo in ever warmer colours.
class CounterShow : public BattleNumFast {
public:
	explicit CounterShow(int resId) : BattleNumFast(resId, 3, "Gray", 0) {}
	void inc();
	int mHits = 0;
};
