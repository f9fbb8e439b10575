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
	void choose(int runs);
	void startOrStop();
	void ran(const RewardItems &items);

	const TeamBarrierRow &barrier;
	int runs = 1;
	std::unique_ptr<SweepBoard> board;
};
