#pragma once
#include "features/duel/DuelResult.h"
#include "ui/RewardText.h"

// Base of the result screens of ladders. A player who beats an opponent with a better rank takes that rank.
class LadderResult : public DuelResult {
public:
	// Both ranks are those before the fight.
	LadderResult(bool won, int oldRank, int opponentsRank, RewardItems rewards);
	void initUI() override;

protected:
	int getNewRank() const { return hasRankImproved() ? opponentsRank : oldRank; }
	std::optional<int> findRewardAmount(int rewardType) const; // the amount gained of this currency; empty for none

private:
	bool hasRankImproved() const { return won && oldRank > opponentsRank; }

	const int oldRank, opponentsRank;
	const RewardItems rewards;
};
