#pragma once
#include "features/activity/ActivityRecords.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// What the places of an event's ranking bring.
class ActivityRechargeRankRewardUI : public Screen<ActivityRechargeRankRewardUI> {
public:
	static constexpr const char *NAME = "ActivityRechargeRankRewardUI";
	explicit ActivityRechargeRankRewardUI(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	int event = 0, kind = 0;
	List<DATA_RANK_REWARDS_CONF> *tiers = nullptr;
};
