#pragma once
#include "features/duel/DuelResult.h"
#include "ui/RewardText.h"

// The place on a ladder after a fight: who has beaten a better one takes his. Base of the results of the ladders.
class LadderResult : public DuelResult {
public:
	// The ranks are those before the fight.
	LadderResult(bool won, int rank, int opponentsRank, RewardItems rewards);
	void initUI() override;

protected:
	int rankNow() const { return rises() ? opponentsRank : rank; }
	std::optional<int> gained(int type) const; // of a currency

private:
	bool rises() const { return won && rank > opponentsRank; }

	const int rank, opponentsRank;
	const RewardItems rewards;
};
