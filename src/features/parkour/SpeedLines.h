#pragma once
#include "engine/Node.h"

// Lines that rush past at a gallop.
class SpeedLines : public Node {
public:
	SpeedLines();
	void blow(double dt, double speed); // in units per second

private:
	struct Line {
		Node *node;
		float faster; // relative to the speed of the ground
	};
	std::vector<Line> lines;
};
