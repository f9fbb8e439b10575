#pragma once
#include "net/messages/pt_13.h"

struct TargetRow;

// A growth target at the stage that is open now.
struct Target {
	const TargetRow *row;
	int state; // as the server says it

	bool waits() const { return state == 2; } // its reward can be taken
};

// What the player has reached of the growth targets. The server counts.
class TargetController {
public:
	void start();
	void query_info();
	void take_target_reward(const TargetRow &target);

	const std::vector<DATA_TARGET> &getTargetInfo() const { return told; }
	std::vector<Target> targets() const; // in the order of their kinds

private:
	std::vector<DATA_TARGET> told;
};
