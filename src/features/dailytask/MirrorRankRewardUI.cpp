#include "features/dailytask/MirrorRankRewardUI.h"
#include "config/tables/DailyTaskCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/dailytask/DailyTaskController.h"
#include "ui/widgets/List.h"
#include "ui/widgets/RankTier.h"

void MirrorRankRewardUI::initUI()
{
	constexpr int ROWS = 4, SHOWN = 99, MEDALS = 3, UNCOUNTED = 1000;
	const int mine = the<DailyTaskController>().getMirrorInfo().my_rank;
	node<Label>("ttfMyRank").setText(mine >= 1 && mine <= SHOWN ? std::to_string(mine) : text("arena.not_on_the_list"));
	auto &list = List<RankRewardRow>::in(node("nodeList"),
										 {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [mine](ListItem &cell, const RankRewardRow &row) {
		const bool single = row.start_rank == row.end_rank;
		showRankTier(cell,
					 {.medal = single && row.start_rank <= MEDALS ? row.start_rank : 0,
					  .words = single						? ""
							   : row.start_rank < UNCOUNTED ? text("arena.rewardRank", row.start_rank, row.end_rank)
															: text("arena.rewardRank_after1000"),
					  .own = mine >= row.start_rank && mine <= row.end_rank,
					  .rewards = rewardsStrToRewardItems(row.rewards)});
	};
	std::vector<RankRewardRow> rows;
	for(auto &[id, row] : the<DailyTaskCfg>().getRankReward())
		rows.push_back(row);
	list.set_data(std::move(rows));
	onButton("onBtnClose", [this] { hideDlg(); });
}
