#pragma once
#include "engine/Node.h"

// Lines that rush past at a gallop.
class SpeedLines : public Node {
public:
	SpeedLines();
	void moveLines(double dt, double groundSpeed); // `groundSpeed` in units per second

private:
	struct Line {
		Node *node;
		float speedFactor; // relative to the speed of the ground
	};
	std::vector<Line> lines;
};
