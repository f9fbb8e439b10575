#include "features/worldboss/WorldBossRankUI.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "features/worldboss/WorldBossController.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int ROWS = 10, MEDALS = 3;

void showFighter(ListItem &cell, const DATA_WORLDBOSS_RANK_DETAIL &who)
{
	Layout &row = cell.load("ui/worldboss/ranks_boss_item");
	row.node("bg").setVisible(who.rank % 2 == 0);
	const bool medal = who.rank >= 1 && who.rank <= MEDALS;
	if(medal)
		row.node("nodeMedal").add(getRankArtNum(who.rank));
	row.node<Label>("ttfRank").setText(medal ? "" : std::to_string(who.rank));
	row.node<Label>("ttfName").setText(who.player_name);
	row.node<Label>("ttfLv").setText(std::to_string(who.player_lv));
	row.node<Label>("ttfCareer").setText(getCareerStr(who.career));
	row.node<Label>("ttfHarm").setText(std::to_string(who.hurt));
	row.node<Label>("ttfHarmRate").setText(numberText(who.hurt_rate / 100.0));
	row.node<Label>("ttfCoinRewards").setText(format_currency_num(who.coin));
	if(who.goods_id <= 0)
		return;
	const GoodsRow *goods = the<GoodsCfg>().get(who.goods_id);
	if(!goods)
		return ccerr("can't find config for good %d", who.goods_id);
	auto &gift = row.node<Label>("ttfGoodRewards");
	gift.setText(goods->goods_name);
	gift.setColor(onInk(getRGBColorByQuality(goods->color)));
}
}

std::vector<int> WorldBossRankUI::onPullData()
{
	if(!grade)
		return {};
	the<WorldBossController>().queryRankInfo(grade);
	return awaits<SCMD52006>();
}

WorldBossRankUI::Ranking &WorldBossRankUI::list(const char *place, int rows)
{
	auto &made =
		Ranking::in(node(place),
					{.repeat_y = rows, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false});
	made.renderItemHandler = showFighter;
	return made;
}

void WorldBossRankUI::initUI()
{
	refreshOn<SCMD52006>();
	all = &list("nodeRankList", ROWS);
	own = &list("nodePlayerInfo", 1);
	last = &list("nodeLastHit", 1);
	if(const MonsterRow *boss = the<MonsterCfg>().get(the<WorldBossController>().bossOf(grade)))
		node("nodeBoss").add(RoleGraph::create(boss->res_id));
}

void WorldBossRankUI::refresh()
{
	const auto &ranking = the<WorldBossController>().getBossRankInfo();
	auto best = ranking.rank_list;
	best.resize(std::min<size_t>(best.size(), ROWS));
	all->set_data(std::move(best));
	own->set_data({ranking.player_info});
	last->set_data({ranking.last_hit_info});
}
