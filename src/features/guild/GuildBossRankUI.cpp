#include "features/guild/GuildBossRankUI.h"
#include "engine/Label.h"
#include "ui/widgets/HarmRow.h"
#include "ui/widgets/List.h"

namespace {
using Ranking = List<DATA_GUILDBOSS_RANK_DETAIL>;

void showFighter(ListItem &cell, const DATA_GUILDBOSS_RANK_DETAIL &who)
{
	Layout &row = cell.load("ui/guildboss_rank_item");
	createDamageRankingRow(who).show(row);
	row.node<Label>("ttfDonate").setText(std::to_string(who.guild_donate));
}
}

void GuildBossRankUI::initUI()
{
	constexpr int ROWS = 10;
	const auto show = [this](const char *place, int rows, std::vector<DATA_GUILDBOSS_RANK_DETAIL> who) {
		auto &list = Ranking::createIn(
			node(place),
			{.repeat_y = rows, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false});
		list.renderItemHandler = showFighter;
		list.set_data(std::move(who));
	};
	show("nodeRankList", ROWS, ranking.rank_list);
	show("nodePlayerInfo", 1, {ranking.player_info});
}
