#pragma once
#include "ui/Screen.h"

// Rewards for small recharges, a few times a day.
class SmallRechargeRewardUI : public Screen<SmallRechargeRewardUI> {
public:
	static constexpr const char *NAME = "SmallRechargeRewardUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showTimes(int which);
	void turn(int by);

	int m_curTime = 0; // which recharge of the day, from 1; 0 until one is shown
};
