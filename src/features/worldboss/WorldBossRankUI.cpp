/*
 * Shows a boss's damage ranking in three lists that share one row renderer: the best players, the
 * player's own row and the last hit. With a grade the screen asks the server for that ranking;
 * without one it shows what the controller holds. initUI creates the lists, and refresh fills them
 * from the controller.
 */
#include "features/worldboss/WorldBossRankUI.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/MonsterCfg.h"
#include "core/Format.h"
#include "engine/Label.h"
#include "features/worldboss/WorldBossController.h"
#include "ui/widgets/HarmRow.h"

namespace {
constexpr int ROWS = 10;

void renderPlayer(ListItem &cell, const DATA_WORLDBOSS_RANK_DETAIL &player)
{
	Layout &layout = cell.load("ui/worldboss/ranks_boss_item");
	createDamageRankingRow(player).show(layout);
	// The rate comes in hundredths, so 1234 becomes 12.34.
	layout.node<Label>("ttfHarmRate").setText(numberToText(player.hurt_rate / 100.0));
}
}

std::vector<int> WorldBossRankUI::onPullData()
{
	// Without a grade nothing is requested, so there is no reply to name.
	if(!grade)
		return {};
	the<WorldBossController>().queryRankInfo(*grade);
	return replyCommandNumbers<WorldBossResult>();
}

WorldBossRankUI::Ranking &WorldBossRankUI::createRankList(const char *nodeName, int rowCount)
{
	auto &list = Ranking::createIn(
		node(nodeName),
		{.repeat_y = rowCount, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false});
	list.renderItemHandler = renderPlayer;
	return list;
}

void WorldBossRankUI::initUI()
{
	refreshOnReplies<WorldBossResult>();
	bestPlayers = &createRankList("nodeRankList", ROWS);
	ownRow = &createRankList("nodePlayerInfo", 1);
	lastHitRow = &createRankList("nodeLastHit", 1);

	const auto &controller = the<WorldBossController>();
	const int bossId = grade ? controller.bossIdForGrade(*grade) : controller.getLastEnteredBossId();
	if(const MonsterRow *boss = the<MonsterCfg>().get(bossId))
		node("nodeBoss").add(RoleGraph::create(boss->res_id));
}

void WorldBossRankUI::refresh()
{
	const auto &ranking = the<WorldBossController>().getBossRankInfo();
	auto players = ranking.rank_list;
	// Cuts a copy, so the controller keeps the full ranking. The minimum matters because resize
	// would otherwise pad three players with seven blank rows.
	players.resize(std::min<size_t>(players.size(), ROWS));
	node("ttfNobody").setVisible(players.empty());
	bestPlayers->set_data(std::move(players));
	showSingleRow(*ownRow, ranking.player_info);
	showSingleRow(*lastHitRow, ranking.last_hit_info);
}

// Shows no row if the player didn't take part, or nobody killed the boss.
void WorldBossRankUI::showSingleRow(Ranking &list, const DATA_WORLDBOSS_RANK_DETAIL &player)
{
	// A missing rank alone is not enough: somebody with a name but rank 0 still gets a row.
	const bool isNobody = !player.rank && player.player_name.empty();
	if(isNobody)
		list.set_data({});
	else
		list.set_data({player});
}
