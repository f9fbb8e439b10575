#include "features/rank/RankRewardUI.h"
#include "ui/Icons.h"

namespace {
constexpr int REWARD_ROWS = 4, MEDALS = 3, FEWEST = 5, MOST = 7; // FEWEST, MOST: limits for the number of columns
}

void RankRewardUI::initUI()
{
	auto &list = List<Bracket>::createIn(node("nodeList"), {.repeat_y = REWARD_ROWS, .direction = DIRECTION_VERTICAL});
	list.renderItemHandler = renderBracketRewards;
	list.set_data(brackets);
}

void RankRewardUI::renderBracketRewards(ListItem &cell, const Bracket &bracket)
{
	const int place = cell.get_cell_id();
	Layout &form = cell.load("ui/rankRewardItem");
	for(int look = 1; look <= MEDALS + 1; look++)
		form.node("nodeRank" + std::to_string(look)).setVisible(look == std::min(place, MEDALS + 1));
	form.node<Label>("ttfDesc").setText(place <= MEDALS ? "" : bracket.desc);
	auto &rewards = List<RewardItem>::createIn(
		form.node("nodeRewards"),
		{.repeat_x = std::clamp<int>(bracket.rewards.size(), FEWEST, MOST), .enable_scroll = false});
	rewards.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	rewards.set_data(RewardItems(bracket.rewards));
}
