#pragma once
#include "ui/widgets/List.h"

class DialogUI;
struct DemonContributionRow;

// The second tab of DemonUI: the merit of today, and its rewards.
class DemonMeritPage {
public:
	explicit DemonMeritPage(const DialogUI &screen);

	void refresh();
	void turnToFirstReadyReward();

private:
	const DialogUI &screen;
	List<DemonContributionRow> &rewards;
};
