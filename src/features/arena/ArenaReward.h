#pragma once
#include "features/ladder/LadderRewards.h"

// The rewards that the ranks of the arena get every evening.
class ArenaReward : public Screen<ArenaReward, LadderRewards> {
public:
	static constexpr const char *NAME = "ArenaReward";
	ArenaReward();
	std::vector<int> onPullData() override;
	void initUI() override;

protected:
	Own own() const override;
	void take() override;
};
