#pragma once
#include "engine/Node.h"

// Lines that rush past at a gallop.
class SpeedLines : public Node {
public:
	SpeedLines();
	void blow(double dt, double speed); // speed of the ground, in units per second

private:
	struct Line {
		Node *node;
		float faster; // factor on the speed of the ground
	};
	std::vector<Line> lines;
};
