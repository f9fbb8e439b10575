#pragma once
#include "engine/Node.h"

// What is left to be seen of the air at a gallop.
class SpeedLines : public Node {
public:
	SpeedLines();
	void blow(double dt, double speed); // of the ground, units a second

private:
	struct Line {
		Node *node;
		float faster; // than the ground
	};
	std::vector<Line> lines;
};
