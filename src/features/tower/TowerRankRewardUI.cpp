#include "features/tower/TowerRankRewardUI.h"
#include "config/tables/TowerCfg.h"
#include "core/MultiLang.h"
#include "features/tower/TowerController.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

namespace {
constexpr int MEDALS = 3, UNCOUNTED = 1000; // from this place on nobody counts

void renderRanks(ListItem &cell, const RankRewardRow &row)
{
	Layout &form = cell.load("ui/mail/towerRewardListItem");
	const bool single = row.start_rank == row.end_rank;
	constexpr const char *BELLS[MEDALS][2] = {
		{"sprFirst", "sprGold"}, {"sprSecond", "sprSilver"}, {"sprThird", "sprBronze"}};
	for(int place = 1; place <= MEDALS; place++)
		for(const char *part : BELLS[place - 1])
			form.node(part).setVisible(single && row.start_rank == place);
	form.node("sprIron").setVisible(!single || row.start_rank > MEDALS);
	form.node("ttfFourBehind").setVisible(!single);
	form.node<Label>("ttfFourBehind")
		.setText(row.start_rank < UNCOUNTED ? text("arena.rewardRank", row.start_rank, row.end_rank)
											: text("arena.rewardRank_after1000"));
	const int mine = the<TowerController>().getTowerInfo().my_rank;
	form.node("nodeOwn").setVisible(row.start_rank <= mine && mine <= row.end_rank);
	showGoodTips(rewardsStrToRewardItems(row.rewards), form.node("nodeItemReward"), {8, Align::start});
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
