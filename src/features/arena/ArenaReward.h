#pragma once
#include "features/ladder/LadderRewards.h"

// What the places in the arena earn each evening.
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
