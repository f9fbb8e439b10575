/*
 * Turns rows of a reward table into list cells. Each row first becomes a tier, which holds either
 * a medal number or a text for its range, and the tier then decides which parts of the cell's
 * layout are visible. The tiers are built when a cell is rendered, so the list itself holds only
 * pointers to the rows.
 */
#include "ui/widgets/RankTier.h"
#include "config/tables/RankRewards.h"
#include "core/MultiLang.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

RankTier createRankTier(int firstRank, int lastRank, RewardItems rewards)
{
	constexpr int MEDALS = 3;
	constexpr int FIRST_OPEN_RANK = 1000; // a range that begins at this rank or later is shown without its end
	RankTier tier{.rewards = std::move(rewards)};
	// Only the start decides whether a range is open: 501 to 1000 names both ends, while 1000 to
	// 2000 gets the open text.
	if(firstRank == lastRank)
		tier.medal = firstRank <= MEDALS ? firstRank : 0;
	else if(firstRank < FIRST_OPEN_RANK)
		tier.rankText = text("arena.rewardRank", firstRank, lastRank);
	else
		tier.rankText = text("arena.rewardRank_after1000");
	return tier;
}

void showRankTier(ListItem &cell, const RankTier &tier)
{
	constexpr const char *MEDALS[][2] = {
		{"sprFirst", "sprGold"}, {"sprSecond", "sprSilver"}, {"sprThird", "sprBronze"}};
	Layout &form = cell.load("ui/mail/towerRewardListItem");
	// Each pair is set, not just the matching one: medal 2 shows the second pair and hides the
	// others, and 0 hides all three.
	for(int rank = 1; rank <= int(std::size(MEDALS)); rank++)
		for(const char *part : MEDALS[rank - 1])
			form.node(part).setVisible(tier.medal == rank);

	form.node("sprIron").setVisible(!tier.medal);
	form.node<Label>("ttfFourBehind").setText(tier.medal ? "" : tier.rankText);
	form.node("nodeOwn").setVisible(tier.isOwn);
	showGoodTips(tier.rewards, form.node("nodeItemReward"), {8, Align::start});
}

void listRankTiers(Node &place, const std::map<int, RankRewardRow> &tiers, int ownRank)
{
	constexpr int ROWS = 4;
	auto &list = List<const RankRewardRow *>::createIn(
		place, {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [ownRank](ListItem &cell, const RankRewardRow *row) {
		RankTier tier = createRankTier(row->start_rank, row->end_rank, rewardsStrToRewardItems(row->rewards));
		tier.isOwn = row->start_rank <= ownRank && ownRank <= row->end_rank;
		showRankTier(cell, tier);
	};

	// These point into `tiers`, so the map must outlive the list.
	std::vector<const RankRewardRow *> rows;
	for(auto &[id, row] : tiers)
		rows.push_back(&row);
	list.set_data(std::move(rows));
}
