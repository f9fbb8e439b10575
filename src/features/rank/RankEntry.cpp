/*
 * Requests the champions when the screen pulls its data, then shows the name and dressed figure of
 * the first player in arena, power and level. The data is read from RankController, not passed in.
 * Each button closes this screen and opens RankUI on the matching tab.
 */
#include "features/rank/RankEntry.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/MultiLang.h"
#include "features/friend/PlayerCard.h"
#include "features/rank/RankController.h"
#include "features/rank/RankUI.h"
#include "scene/Dress.h"

std::vector<int> RankEntry::onPullData()
{
	the<RankController>().request_champion();
	return replyCommandNumbers<RankingChampions>();
}

void RankEntry::initUI()
{
	constexpr std::pair<const char *, int> RANKINGS[] = {
		{"onArena", RankUI::ARENA}, {"onPower", RankUI::POWER}, {"onLevel", RankUI::LEVEL}};
	for(auto &[handler, tab] : RANKINGS)
		onButton(handler, [this, tab = tab] {
			// `tab` is copied into the handler, which runs long after the loop has ended.
			hideDlg();
			RankUI::showDlg(ScreenArg{.number = tab});
		});
}

void RankEntry::refresh()
{
	const RankingChampions &champions = the<RankController>().getChampion();
	showChampion(champions.arena_info, "ttfArenaName", "nodeArena");
	showChampion(champions.power_info, "ttfPowerName", "nodePower");
	showChampion(champions.level_info, "ttfLevelName", "nodeLevel");
}

void RankEntry::showChampion(const DATA_RANK_PLAYER &player, const char *nameLabel, const char *figureNode)
{
	node<Label>(nameLabel).setText(player.name.empty() ? text("rank.no_data") : player.name);
	Node &figureParent = node(figureNode);
	// refresh can run more than once, and the figures would pile up without this.
	figureParent.removeChildren();
	// An id of 0 means that the ranking has no champion, so the place stays empty.
	if(!player.player_id)
		return;

	addGroundLight(figureParent, 0.6f);
	const auto figure = RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(player.career, player.gender).res_id);
	PlayerCard card = player; // the ranking doesn't contain what the player wears
	// Has to come before dress, which reads the completed card.
	fillMissingFields(card);
	dress(*figure, {.wing = card.wing_id, .jadeStones = card.jade_stone_suite_id, .weapon = card.shining_weapon});
	figure->runAnimation("stand");
	figure->setGraphScale(1.5f);
	figureParent.add(figure);
}
