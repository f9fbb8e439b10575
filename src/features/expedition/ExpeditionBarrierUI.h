#pragma once
#include "ui/Screen.h"

struct ExpeditionRow;

// One barrier, before or after its fight. It shows the defenders with their remaining life. Once the barrier is passed,
// the player's flags replace the defenders.
class ExpeditionBarrierUI : public Screen<ExpeditionBarrierUI> {
public:
	static constexpr const char *NAME = "ExpeditionBarrierUI";
	ExpeditionBarrierUI(int barrier, bool passed) : barrier(barrier), passed(passed) {}

	void initUI() override;

private:
	void showPlayerAndProgress();
	void showDefenders(const ExpeditionRow &row);
	void showFigures(const ExpeditionRow &row);
	void showRewards(const ExpeditionRow &row);
	int64_t getLife(int monster) const; // the remaining life of this defender

	const int barrier;
	const bool passed;
};
