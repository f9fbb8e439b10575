#pragma once
#include "features/duel/DuelResult.h"
#include "ui/RewardText.h"

// Base of the result screens of ladders. A player who beats an opponent with a better rank takes that rank.
class LadderResult : public DuelResult {
public:
	// Both ranks are those before the fight.
	LadderResult(bool won, int rank, int opponentsRank, RewardItems rewards);
	void initUI() override;

protected:
	int rankNow() const { return rises() ? opponentsRank : rank; }
	std::optional<int> gained(int type) const; // the amount gained of this currency; empty for none

private:
	bool rises() const { return won && rank > opponentsRank; }

	const int rank, opponentsRank;
	const RewardItems rewards;
};
