#pragma once
#include "features/duel/DuelResult.h"
#include "ui/RewardText.h"

// The place on the ladder after a fight in the ring: who has beaten a better one takes his.
class RingResultUI : public Screen<RingResultUI, DuelResult> {
public:
	static constexpr const char *NAME = "RingResultUI";
	RingResultUI(bool won, int rank, int opponentsRank, RewardItems rewards);
	void initUI() override;

private:
	const int rank, opponentsRank;
	const RewardItems rewards;
};
