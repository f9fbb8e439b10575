#pragma once
#include "core/TimeLeft.h"
#include "features/activity/ActivityRecords.h"
#include "ui/Screen.h"

// Limited-time offers in two series: one for recharges, one for gold. Each purchase leads to the next offer of its
// series.
class LimitedTimePurchaseUI : public Screen<LimitedTimePurchaseUI> {
public:
	static constexpr const char *NAME = "LimitedTimePurchaseUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showTimeLeft(const LimitedSale &sale);
	void setPage(int newPage);
	void turnPage(int step);

	static constexpr int RECHARGE_PAGE = 1, GOLD_PAGE = 2, PAGES = 2;
	int page = RECHARGE_PAGE;
};
