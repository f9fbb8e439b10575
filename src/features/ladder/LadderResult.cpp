/*
 * Adds the rank after the fight to the result of a duel. Whether the rank has improved decides the
 * number, its color and whether the gain is shown.
 */
#include "features/ladder/LadderResult.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "ui/widgets/Palette.h"

LadderResult::LadderResult(bool won, int oldRank, int opponentsRank, RewardItems rewards)
	: DuelResult(won), oldRank(oldRank), opponentsRank(opponentsRank), rewards(std::move(rewards))
{
}

void LadderResult::initUI()
{
	DuelResult::initUI();
	auto &label = node<Label>("labelRank");
	label.setText(std::to_string(getNewRank()));
	label.setColor(colorOnDarkBackground(hasRankImproved() ? Color::GOLDEN : Color::BLUE));
	node("nodeRankHigh").setVisible(hasRankImproved());
	// The difference is positive here: a rise from 12 to 8 gives "4)".
	if(hasRankImproved())
		node<Label>("labelRankUp").setText(std::to_string(oldRank - opponentsRank) + ")");
}

std::optional<int> LadderResult::findRewardAmount(int rewardType) const
{
	// Staying empty tells a missing reward from an amount of 0.
	std::optional<int> amount;
	for(auto &reward : rewards)
		if(reward.type == rewardType)
			amount = reward.num;
	return amount;
}
