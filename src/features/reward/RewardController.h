#pragma once

// Welfare rewards. None waits yet.
class RewardController {
public:
	int getTotalRewardNum() const { return 0; } // that the player may take now
};
