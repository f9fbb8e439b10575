#pragma once
#include "features/activity/ActivityRecords.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// Dialogs of the box hunt: the rules, the ranking and the rewards. Each gets the event as its argument.

class BeatBadBoyAboutUI : public Screen<BeatBadBoyAboutUI> {
public:
	static constexpr const char *NAME = "BeatBadBoyAboutUI";
	explicit BeatBadBoyAboutUI(const ScreenArg &arg) : arg(arg) {}
	void initUI() override;

private:
	const ScreenArg arg;
};

class BeatBadBoyRankUI : public Screen<BeatBadBoyRankUI> {
public:
	static constexpr const char *NAME = "BeatBadBoyRankUI";
	explicit BeatBadBoyRankUI(const ScreenArg &arg);
	void initUI() override;

private:
	DATA_ACT_INFO act;
};

class BeatBadBoyRewardUI : public Screen<BeatBadBoyRewardUI> {
public:
	static constexpr const char *NAME = "BeatBadBoyRewardUI";
	explicit BeatBadBoyRewardUI(const ScreenArg &arg);
	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	int16_t eventId = 0;
	List<DATA_RANK_REWARDS_CONF> *tiers = nullptr;
};
