#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The daily rewards for guild members, and additional rewards if the guild holds a city.
class UnionWelfareUI : public Screen<UnionWelfareUI> {
public:
	static constexpr const char *NAME = "UnionWelfareUI";
	void initUI() override;
	void refresh() override;

private:
	List<RewardItem> *createRewardList(const char *nodeName);
	List<RewardItem> *dailyRewards = nullptr, *cityRewards = nullptr;
};
