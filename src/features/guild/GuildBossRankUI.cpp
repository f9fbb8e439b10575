/*
 * Fills two lists with the same kind of row: the ranked fighters, and below a separate parent node
 * the player's own result.
 */
#include "features/guild/GuildBossRankUI.h"
#include "engine/Label.h"
#include "ui/widgets/HarmRow.h"
#include "ui/widgets/List.h"

namespace {
using Ranking = List<DATA_GUILDBOSS_RANK_DETAIL>;

void showFighter(ListItem &cell, const DATA_GUILDBOSS_RANK_DETAIL &fighter)
{
	Layout &row = cell.load("ui/guildboss_rank_item");
	// The shared helper fills the row first; the donation is added here.
	createDamageRankingRow(fighter).show(row);
	row.node<Label>("ttfDonate").setText(std::to_string(fighter.guild_donate));
}
}

void GuildBossRankUI::initUI()
{
	constexpr int RANKED_FIGHTERS = 10;
	// Takes the fighters by value: `ranking` is const, so the copy is what moves into the list.
	const auto showFighters = [this](const char *parent, int rows, std::vector<DATA_GUILDBOSS_RANK_DETAIL> fighters) {
		auto &list = Ranking::createIn(
			node(parent),
			{.repeat_y = rows, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false});
		list.renderItemHandler = showFighter;
		list.set_data(std::move(fighters));
	};
	showFighters("nodeRankList", RANKED_FIGHTERS, ranking.rank_list);
	showFighters("nodePlayerInfo", 1, {ranking.player_info});
}
