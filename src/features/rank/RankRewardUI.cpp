/*
 * Lists the rewards of each rank bracket, one cell per bracket, in the order given to the
 * constructor. That order matters, since a cell's position alone decides its background and
 * whether its title is shown.
 */
#include "features/rank/RankRewardUI.h"
#include "ui/Icons.h"

void RankRewardUI::initUI()
{
	auto &list = List<Bracket>::createIn(node("nodeList"), {.repeat_y = 4, .direction = DIRECTION_VERTICAL});
	list.renderItemHandler = renderBracketRewards;
	list.set_data(brackets);
}

void RankRewardUI::renderBracketRewards(ListItem &cell, const Bracket &bracket)
{
	// The first three have a medal each. All others share the fourth background.
	constexpr int MEDALS = 3, BACKGROUNDS = MEDALS + 1;
	const int position = cell.get_cell_id();
	// Positions count from 1: position 2 shows background 2, while position 7 shows background 4.
	const int shownBackground = std::min(position, BACKGROUNDS);
	Layout &form = cell.load("ui/rankRewardItem");
	for(int background = 1; background <= BACKGROUNDS; background++)
		form.node("nodeRank" + std::to_string(background)).setVisible(background == shownBackground);
	form.node<Label>("ttfDesc").setText(position <= MEDALS ? "" : bracket.desc);

	constexpr int MIN_COLUMNS = 5, MAX_COLUMNS = 7;
	// Sets the number of columns, not of rewards: three rewards are laid out in a row of five
	// columns, and nine in rows of seven.
	const int columns = std::clamp<int>(bracket.rewards.size(), MIN_COLUMNS, MAX_COLUMNS);
	auto &rewards = List<RewardItem>::createIn(form.node("nodeRewards"), {.repeat_x = columns, .enable_scroll = false});
	rewards.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	rewards.set_data(RewardItems(bracket.rewards));
}
