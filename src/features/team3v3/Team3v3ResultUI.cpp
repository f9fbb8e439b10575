/*
 * Shows a finished battle from the result it was given, one team's statistics at a time. initUI()
 * fills the fixed parts and creates the list, and showTeamStatistics() then fills the list again
 * whenever the player switches teams. The fight itself is held only weakly: it supplies the camp
 * at the start and is left when the screen has closed.
 */
#include "features/team3v3/Team3v3ResultUI.h"
#include "battle/show/RoleGraph.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/chat/ChatController.h"
#include "features/role/RoleController.h"
#include "features/team3v3/FlagFight.h"
#include "scene/Dress.h"

namespace {
bool isOwnResult(const DATA_TEAM_3V3_RESULT_ITEM &player)
{
	return player.player_id == the<RoleController>().getRoleID();
}

void renderPlayerResult(ListItem &cell, const DATA_TEAM_3V3_RESULT_ITEM &player)
{
	Layout &form = cell.load("ui/team_3v3_result_item");
	form.node("nodeOwn").setVisible(isOwnResult(player));
	form.node<Label>("ttfName").setText(player.name);
	form.node<Label>("ttfHurtPlayers").setText(std::to_string(player.total_hurt_player));
	form.node<Label>("ttfHurtObjs").setText(std::to_string(player.total_hurt_obj));
	// Kills, assists and defeats: 3, 1 and 2 give "3/1/2".
	form.node<Label>("ttfTotals")
		.setText(fillPlaceholders("%d/%d/%d", {player.total_kill, player.total_assist, player.total_bekilled}));
}
}

Team3v3ResultUI::Team3v3ResultUI(FlagBattleResult result)
	: result(std::move(result)), fight(the<SceneFeatures>().getSharedBout<FlagFight>())
{
}

void Team3v3ResultUI::initUI()
{
	onButton("onExitClick", [this] { hideDlg(true); });
	onButton("onChangeData", [this] { showTeamStatistics(!showsOwnTeam); });

	// With any other value neither picture is shown.
	enum { WON = 1, LOST };
	node("sprWin").setVisible(result.result == WON);
	node("sprLose").setVisible(result.result == LOST);
	// If the fight is already gone, the flag keeps the picture from the layout.
	const auto currentFight = fight.lock();
	if(currentFight && currentFight->match.self_camp == CampType::BLUE)
		node<Sprite>("sprFlag").setFrame("flag_taken_red.png");
	node("nodeHero").add(createHeroFigure());

	const bool isGoldenMatch = result.is_golden_match == 1;
	node<Label>("ttfRemainTimes").setText(fillPlaceholders("%d/%d", {result.remain_times, result.total_times}));
	// Exactly one of the two reward nodes is visible. The labels below are filled in either case.
	node("nodeGoldenReward").setVisible(isGoldenMatch);
	node("nodeNormalReward").setVisible(!isGoldenMatch);
	node<Label>("ttfGold").setText(std::to_string(result.gold));
	node<Label>("ttfExp").setText(std::to_string(result.exp));
	node<Label>("ttfExperience").setText(std::to_string(result.experience));

	constexpr int ROWS = 4;
	rows = &List<DATA_TEAM_3V3_RESULT_ITEM>::createIn(
		node("nodeListBg"),
		{.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false});
	rows->renderItemHandler = renderPlayerResult;
	// Needs the list and its handler, so it comes last.
	showTeamStatistics(true);
}

void Team3v3ResultUI::showTeamStatistics(bool ofOwnTeam)
{
	showsOwnTeam = ofOwnTeam;
	// A copy, because the result is const and is needed again at the next switch.
	auto playerResults = ofOwnTeam ? result.result_items : result.defender_result_items;
	// The others keep their order: A, B, player becomes player, A, B. Among the opponents nobody
	// matches, so nothing moves.
	std::ranges::stable_partition(playerResults, isOwnResult); // the player comes first
	rows->set_data(playerResults);
	rows->refresh();
	node<Label>("ttfChangeData")
		.setText(text(ofOwnTeam ? "3v3.change_to_defender_result_data" : "3v3.change_to_self_result_data"));
}

void Team3v3ResultUI::destroy(bool)
{
	the<ChatController>().clear_broadcast_msg();
}

void Team3v3ResultUI::hideCompletely()
{
	// Leaving is skipped if the fight has expired, since the player is then in another scene
	// already.
	if(const auto currentFight = fight.lock())
		currentFight->leave();
}
