#pragma once
#include "features/ladder/LadderRewards.h"

// The rewards that players get every evening for their rank in the arena.
class ArenaReward : public Screen<ArenaReward, LadderRewards> {
public:
	static constexpr const char *NAME = "ArenaReward";
	ArenaReward();
	std::vector<int> onPullData() override;
	void initUI() override;

protected:
	OwnRank getOwnRank() const override;
	void claimRewards() override;
};
