/*
 * Shows the rewards that AbyssController stored when the server reported the result, and leaves
 * the dungeon once the screen is hidden.
 */
#include "features/abyss/AbyssResultUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "features/abyss/AbyssController.h"
#include "features/dungeon/DungeonController.h"
#include "hud/Huds.h"
#include "ui/Icons.h"
#include "ui/ResultLook.h"
#include "ui/widgets/List.h"

void AbyssResultUI::initUI()
{
	constexpr int CONTINUE_EFFECT = 204;
	constexpr int COLUMNS = 4, ROWS = 3;
	on("onClose", [this] { hideDlg(true); });
	showHeroInRays(node("nodeEffect"), node("nodeRoleHalf"));
	node("nodeTips").add(RoleGraph::create(CONTINUE_EFFECT));

	auto &list = List<RewardItem>::createIn(
		node("nodeRewards"),
		{.repeat_x = COLUMNS, .repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	list.set_data(the<AbyssController>().get_pass_rewards());

	// The fight is over but its scene is still there, so its controls and figures are hidden
	// behind the rewards.
	the<Huds>().setFightingUIVisible(false);
	hideSceneFigures();
}

void AbyssResultUI::hideCompletely()
{
	// Leaving waits until the screen is completely hidden, so the scene does not change beneath
	// it.
	the<DungeonController>().leaveDungeon();
}
