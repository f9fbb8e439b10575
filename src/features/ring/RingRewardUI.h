#pragma once
#include "features/ladder/LadderRewards.h"

// The nightly rewards for the ranks in the ring.
class RingRewardUI : public Screen<RingRewardUI, LadderRewards> {
public:
	static constexpr const char *NAME = "RingRewardUI";
	RingRewardUI();
	std::vector<int> onPullData() override;
	void initUI() override;

protected:
	OwnRank getOwnRank() const override;
	void claimRewards() override;
};
