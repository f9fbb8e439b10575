/*
 * Shows a ranking with the player's own points above a list of ranked players. The kind of event
 * selects the texts, and the height of the content area decides how many rows are seen at once.
 * Without ranked players the page gets neither header nor list.
 */
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/activity/ActivityPage.h"
#include "features/activity/ActivityPages.h"
#include "features/friend/PlayerRow.h"
#include "ui/widgets/Growth.h"

namespace {
struct RankingTexts {
	const char *ownPoints, *title;
};
// Both recharge kinds share their texts, and a kind that isn't listed gets those of the default
// case.
RankingTexts getRankingTexts(int kind)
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
	constexpr float HEADER_HEIGHT = 34, ROW_HEIGHT = 62;
	Node &contentArea = page.contentArea();
	const auto &players = page.act.act_rank_infos;
	if(players.empty())
		return;

	const RankingTexts texts = getRankingTexts(page.act.act_temp_id);
	Layout &form = page.addLayout("ui/showActivities/ranking");
	form.node<Label>("ttfOwn").setText(text(texts.ownPoints, eventCounter(page.act, 1)));
	form.node<Label>("ttfRankTitle").setText(text(texts.title));

	// The list contains as many whole rows as there is room for below the header.
	const float availableHeight = contentArea.size().height - HEADER_HEIGHT;
	// In an area 300 high, 266 remain below the header, which hold 4 whole rows. At least one row
	// is kept even when there is less room than that.
	const int visibleRows = std::max(1, int(availableHeight / ROW_HEIGHT));
	const float listHeight = visibleRows * ROW_HEIGHT;
	auto &rows = List<DATA_ACT_RANK>::createIn(
		contentArea,
		{.height = listHeight, .repeat_y = visibleRows, .direction = DIRECTION_VERTICAL, .enable_click = false});
	// Puts the unused height below the list, so that it touches the header: 266 - 248 = 18 in that
	// example.
	rows.setY(availableHeight - listHeight);
	rows.renderItemHandler = [](ListItem &cell, const DATA_ACT_RANK &player) {
		Layout &row = cell.load("ui/showActivities/activityItemRank");
		showPlayerRank(row, player.rank);
		row.node<Label>("ttfName").setText(player.player_name);
		showCombatPower(row.node("nodePoints"), player.point);
	};
	rows.set_data(players);
}
