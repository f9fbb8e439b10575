#pragma once
#include "ui/Screen.h"

// Rewards for the first few small recharges of each day.
class SmallRechargeRewardUI : public Screen<SmallRechargeRewardUI> {
public:
	static constexpr const char *NAME = "SmallRechargeRewardUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showPageForRecharge(int rechargeOfDay);
	void turnPage(int step);

	int m_curTime = 0; // which of the day's recharges the page shows, from 1; 0 before the first page
};
