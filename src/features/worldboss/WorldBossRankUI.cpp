#include "features/worldboss/WorldBossRankUI.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/MonsterCfg.h"
#include "core/Format.h"
#include "engine/Label.h"
#include "features/worldboss/WorldBossController.h"
#include "ui/widgets/HarmRow.h"

namespace {
constexpr int ROWS = 10;

void showFighter(ListItem &cell, const DATA_WORLDBOSS_RANK_DETAIL &who)
{
	Layout &row = cell.load("ui/worldboss/ranks_boss_item");
	createDamageRankingRow(who).show(row);
	row.node<Label>("ttfHarmRate").setText(numberToText(who.hurt_rate / 100.0));
}
}

std::vector<int> WorldBossRankUI::onPullData()
{
	if(!grade)
		return {};
	the<WorldBossController>().queryRankInfo(grade);
	return replyCommandNumbers<SCMD52006>();
}

WorldBossRankUI::Ranking &WorldBossRankUI::createRankList(const char *nodeName, int rowCount)
{
	auto &made = Ranking::createIn(
		node(nodeName),
		{.repeat_y = rowCount, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false});
	made.renderItemHandler = showFighter;
	return made;
}

void WorldBossRankUI::initUI()
{
	refreshOnReplies<SCMD52006>();
	all = &createRankList("nodeRankList", ROWS);
	own = &createRankList("nodePlayerInfo", 1);
	last = &createRankList("nodeLastHit", 1);
	if(const MonsterRow *boss = the<MonsterCfg>().get(the<WorldBossController>().bossIdForGrade(grade)))
		node("nodeBoss").add(RoleGraph::create(boss->res_id));
}

void WorldBossRankUI::refresh()
{
	const auto &ranking = the<WorldBossController>().getBossRankInfo();
	auto best = ranking.rank_list;
	best.resize(std::min<size_t>(best.size(), ROWS));
	node("ttfNobody").setVisible(best.empty());
	all->set_data(std::move(best));
	const auto show = [](Ranking &place, const DATA_WORLDBOSS_RANK_DETAIL &who) {
		// Show no row if the player didn't take part, or nobody killed the boss.
		const bool nobody = !who.rank && who.player_name.empty();
		place.set_data(nobody ? std::vector<DATA_WORLDBOSS_RANK_DETAIL>() : std::vector{who});
	};
	show(*own, ranking.player_info);
	show(*last, ranking.last_hit_info);
}
