#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/activity/ActivityPage.h"
#include "features/activity/ActivityPages.h"
#include "features/friend/PlayerRow.h"
#include "ui/widgets/Growth.h"

namespace {
struct Words {
	const char *own, *title;
};
Words rankingTexts(int kind)
{
	switch(kind) {
	case ActivityKind::drawRanks: return {"show_activity.my_point", "show_activity.rank_title1"};
	case ActivityKind::rechargeRanks:
	case ActivityKind::rechargeRanksOfAll: return {"show_activity.my_recharge", "show_activity.rank_title2"};
	default: return {"show_activity.my_usebuy", "show_activity.rank_title3"};
	}
}
}

void showRanking(ActivityPage &page)
{
	constexpr float HEAD = 34, ROW = 62;
	Node &room = page.contentArea();
	const auto &players = page.act.act_rank_infos;
	if(players.empty())
		return;
	const Words words = rankingTexts(page.act.act_temp_id);
	Layout &form = page.addLayout("ui/showActivities/ranking");
	form.node<Label>("ttfOwn").setText(text(words.own, eventCounter(page.act, 1)));
	form.node<Label>("ttfRankTitle").setText(text(words.title));
	const float height = room.size().height - HEAD;
	const int shown = std::max(1, int(height / ROW));
	auto &rows = List<DATA_ACT_RANK>::createIn(
		room, {.height = shown * ROW, .repeat_y = shown, .direction = DIRECTION_VERTICAL, .enable_click = false});
	rows.setY(height - shown * ROW);
	rows.renderItemHandler = [](ListItem &cell, const DATA_ACT_RANK &player) {
		Layout &row = cell.load("ui/showActivities/activityItemRank");
		showPlayerRank(row, player.rank);
		row.node<Label>("ttfName").setText(player.player_name);
		showCombatPower(row.node("nodePoints"), player.point);
	};
	rows.set_data(players);
}
