#pragma once
#include "engine/Node.h"

class Gauge;
class Sprite;

// The light at which attackers and defenders of a city pull: the more points, the longer one's end. Round its middle.
class ScoreRope : public Node {
public:
	ScoreRope(Size size, bool attackersLeft);
	void show(int left, int right);

private:
	const float width;
	Gauge *pulled = nullptr; // from the left
	Sprite *spark = nullptr;
};
