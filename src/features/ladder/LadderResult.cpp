#include "features/ladder/LadderResult.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "ui/widgets/Palette.h"

LadderResult::LadderResult(bool won, int rank, int opponentsRank, RewardItems rewards)
	: DuelResult(won), rank(rank), opponentsRank(opponentsRank), rewards(std::move(rewards))
{
}

void LadderResult::initUI()
{
	DuelResult::initUI();
	auto &label = node<Label>("labelRank");
	label.setText(std::to_string(rankNow()));
	label.setColor(colorOnInk(rises() ? Color::GOLDEN : Color::BLUE));
	node("nodeRankHigh").setVisible(rises());
	if(rises())
		node<Label>("labelRankUp").setText(std::to_string(rank - opponentsRank) + ")");
}

std::optional<int> LadderResult::gained(int type) const
{
	std::optional<int> last;
	for(auto &reward : rewards)
		if(reward.type == type)
			last = reward.num;
	return last;
}
