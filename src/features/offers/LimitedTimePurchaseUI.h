#pragma once
#include "core/TimeLeft.h"
#include "features/activity/ActivityRecords.h"
#include "ui/Screen.h"

// Two ladders of offers while the joss stick burns: one for money, one for gold. Each goes on step by step.
class LimitedTimePurchaseUI : public Screen<LimitedTimePurchaseUI> {
public:
	static constexpr const char *NAME = "LimitedTimePurchaseUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showTime(const LimitedSale &sale);
	void setPage(int page);
	void turn(int by);

	int page = 1; // money, then gold
};
