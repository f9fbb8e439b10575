/*
 * Declares the screen that requests an event's reward tiers and lists them.
 */
#pragma once
#include "features/activity/ActivityRecords.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The rewards for the places in an event's ranking.
class ActivityRechargeRankRewardUI : public Screen<ActivityRechargeRankRewardUI> {
public:
	static constexpr const char *NAME = "ActivityRechargeRankRewardUI";
	explicit ActivityRechargeRankRewardUI(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	// Taken from the record's act_ins_id and act_temp_id.
	int event = 0, kind = 0;
	// Null until initUI, so refresh() must come later.
	List<DATA_RANK_REWARDS_CONF> *tiers = nullptr;
};
