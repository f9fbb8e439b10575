#pragma once
#include "engine/Node.h"
#include <cstdint>

class Sprite;

// A number made of pictures, with a fixed number of digits, for counters that change often. Centred on its position.
class BattleNumFast : public Node {
public:
	// `resId` is the resource with the pictures of the digits.
	BattleNumFast(int resId, int columns, const std::string &color, float overlap = 8);

	void setBattleNumber(int64_t number); // shows only the last digits of numbers that are too long
	float totalWidth = 0, height = 0;

protected:
	std::string mColor;
	Node &mDigitParent;

private:
	std::vector<Sprite *> digitTbl; // one sprite for each digit, the rightmost first
};

// Counts the blows of a combo. The colour changes with the count.
class CounterShow : public BattleNumFast {
public:
	explicit CounterShow(int resId) : BattleNumFast(resId, 3, "Gray", 0) {}
	void inc();
	int mHits = 0;
};
