#pragma once
#include "features/dungeon/SweepBoard.h"
#include "ui/Screen.h"

struct TeamBarrierRow;

// Sweeps a team dungeon. The rewards of each run fill a chest with eight compartments.
class MultiCopySweepUI : public Screen<MultiCopySweepUI> {
public:
	static constexpr const char *NAME = "MultiCopySweepUI";
	explicit MultiCopySweepUI(const TeamBarrierRow &barrier) : barrier(barrier) {}

	void initUI() override;

private:
	void selectRunCount(int newCount);
	void startOrStopSweep();
	void onRunEnded(const RewardItems &rewards);

	const TeamBarrierRow &barrier;
	int runCount = 1;
	std::unique_ptr<SweepBoard> board;
};
