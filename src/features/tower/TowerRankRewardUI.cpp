#include "features/tower/TowerRankRewardUI.h"
#include "config/tables/TowerCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/tower/TowerController.h"
#include "ui/widgets/List.h"
#include "ui/widgets/RankTier.h"

namespace {
constexpr int MEDALS = 3, UNCOUNTED = 1000; // from this place on nobody counts

void renderRanks(ListItem &cell, const RankRewardRow &row)
{
	const bool single = row.start_rank == row.end_rank;
	const int mine = the<TowerController>().getTowerInfo().my_rank;
	showRankTier(cell, {.medal = single && row.start_rank <= MEDALS ? row.start_rank : 0,
						.words = single						  ? ""
								 : row.start_rank < UNCOUNTED ? text("arena.rewardRank", row.start_rank, row.end_rank)
															  : text("arena.rewardRank_after1000"),
						.own = row.start_rank <= mine && mine <= row.end_rank,
						.rewards = rewardsStrToRewardItems(row.rewards)});
}
}

void TowerRankRewardUI::initUI()
{
	node<Label>("ttfMyRank").setText(the<TowerController>().myRank());
	auto &list = List<RankRewardRow>::in(node("nodeRewardBg"),
										 {.repeat_y = 4, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = renderRanks;
	std::vector<RankRewardRow> all;
	for(auto &[id, row] : the<TowerCfg>().getAllRankReward())
		all.push_back(row);
	list.set_data(all);
}
