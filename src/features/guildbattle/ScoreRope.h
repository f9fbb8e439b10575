#pragma once
#include "engine/Node.h"

class Gauge;
class Sprite;

// Compares the scores of attackers and defenders in a bar with two parts, like a tug of war: the longer part belongs to
// the camp with more points. The node's origin is in the middle of the bar.
class ScoreRope : public Node {
public:
	ScoreRope(Size size, bool attackersOnLeft);
	void showScores(int leftScore, int rightScore);

private:
	const float width;
	Gauge *leftPart = nullptr;
	Sprite *spark = nullptr;
};
