#pragma once
#include "net/messages/pt_13.h"

struct TargetRow;

// A growth target in its current phase.
struct Target {
	const TargetRow *row;
	int rewardState; // as the server sends it

	static constexpr int CLAIMABLE = 2;
	bool isClaimable() const { return rewardState == CLAIMABLE; }
};

// The player's progress with the growth targets. The server does the counting.
class TargetController {
public:
	void start();
	void query_info();
	void take_target_reward(const TargetRow &target);

	const std::vector<DATA_TARGET> &getTargetInfo() const { return targetInfo; }
	std::vector<Target> listTargets() const; // sorted by their id in TargetCfg

private:
	std::vector<DATA_TARGET> targetInfo;
};
