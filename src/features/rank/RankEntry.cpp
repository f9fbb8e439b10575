#include "features/rank/RankEntry.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/MultiLang.h"
#include "features/friend/PlayerCard.h"
#include "features/rank/RankController.h"
#include "features/rank/RankUI.h"
#include "scene/Dress.h"

namespace {
constexpr float GROUND_SCALE = 0.6f, FIGURE_SCALE = 1.5f;
}

std::vector<int> RankEntry::onPullData()
{
	the<RankController>().request_champion();
	return replyCommandNumbers<SCMD13998>();
}

void RankEntry::initUI()
{
	constexpr std::pair<const char *, int> BOARDS[] = {
		{"onArena", RankUI::ARENA}, {"onPower", RankUI::POWER}, {"onLevel", RankUI::LEVEL}};
	for(auto &[handler, tab] : BOARDS)
		onButton(handler, [this, tab = tab] {
			hideDlg();
			RankUI::showDlg(ScreenArg{.number = tab});
		});
}

void RankEntry::refresh()
{
	const SCMD13998 &champions = the<RankController>().getChampion();
	showChampion(champions.arena_info, "ttfArenaName", "nodeArena");
	showChampion(champions.power_info, "ttfPowerName", "nodePower");
	showChampion(champions.level_info, "ttfLevelName", "nodeLevel");
}

void RankEntry::showChampion(const DATA_RANK_PLAYER &player, const char *nameLabel, const char *figureNode)
{
	node<Label>(nameLabel).setText(player.name.empty() ? text("rank.no_data") : player.name);
	Node &stage = node(figureNode);
	stage.removeChildren();
	if(!player.player_id)
		return;
	addGroundLight(stage, GROUND_SCALE);
	const auto figure = RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(player.career, player.gender).res_id);
	PlayerCard known = player; // the ranking doesn't contain what the player wears
	fillMissingFields(known);
	dress(*figure, {.wing = known.wing_id, .jadeStones = known.jade_stone_suite_id, .weapon = known.shining_weapon});
	figure->runAnimation("stand");
	figure->setGraphScale(FIGURE_SCALE);
	stage.add(figure);
}
