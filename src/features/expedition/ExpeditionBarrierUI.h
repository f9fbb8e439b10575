#pragma once
#include "ui/Screen.h"

struct ExpeditionRow;

// A barrier before the fight, or after it: its defenders stand on the wall with all their wounds, and once they have
// fallen the player's flags do.
class ExpeditionBarrierUI : public Screen<ExpeditionBarrierUI> {
public:
	static constexpr const char *NAME = "ExpeditionBarrierUI";
	ExpeditionBarrierUI(int barrier, bool passed) : barrier(barrier), passed(passed) {}

	void initUI() override;

private:
	void showPlayer(const ExpeditionRow &row);
	void showDefenders(const ExpeditionRow &row);
	void showRewards(const ExpeditionRow &row);

	const int barrier;
	const bool passed;
};
