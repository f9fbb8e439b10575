#include "ui/widgets/RankTier.h"
#include "config/tables/RankRewards.h"
#include "core/MultiLang.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

RankTier createRankTier(int firstRank, int lastRank, RewardItems rewards)
{
	// A range that begins at the place UNCOUNTED or later is shown without its end.
	constexpr int MEDALS = 3, UNCOUNTED = 1000;
	const bool single = firstRank == lastRank;
	return {.medal = single && firstRank <= MEDALS ? firstRank : 0,
			.rankText = single					? ""
						: firstRank < UNCOUNTED ? text("arena.rewardRank", firstRank, lastRank)
												: text("arena.rewardRank_after1000"),
			.rewards = std::move(rewards)};
}

void showRankTier(ListItem &cell, const RankTier &tier)
{
	constexpr const char *MEDALS[][2] = {
		{"sprFirst", "sprGold"}, {"sprSecond", "sprSilver"}, {"sprThird", "sprBronze"}};
	Layout &form = cell.load("ui/mail/towerRewardListItem");
	for(int place = 1; place <= int(std::size(MEDALS)); place++)
		for(const char *part : MEDALS[place - 1])
			form.node(part).setVisible(tier.medal == place);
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
	std::vector<const RankRewardRow *> rows;
	for(auto &[id, row] : tiers)
		rows.push_back(&row);
	list.set_data(std::move(rows));
}
