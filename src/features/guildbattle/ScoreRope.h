#pragma once
#include "engine/Node.h"

class Gauge;
class Sprite;

// Compares the scores of attackers and defenders like a tug of war: the part of the camp with more points is longer.
// The node's origin is its middle.
class ScoreRope : public Node {
public:
	ScoreRope(Size size, bool attackersLeft);
	void show(int left, int right);

private:
	const float width;
	Gauge *pulled = nullptr; // the part of the left camp
	Sprite *spark = nullptr;
};
