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
	constexpr int GO_ON = 204, ACROSS = 4, DOWN = 3;
	on("onClose", [this] { hideDlg(true); });
	showHeroInRays(node("nodeEffect"), node("nodeRoleHalf"));
	node("nodeTips").add(RoleGraph::create(GO_ON));
	auto &list = List<RewardItem>::createIn(
		node("nodeRewards"),
		{.repeat_x = ACROSS, .repeat_y = DOWN, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	list.set_data(the<AbyssController>().get_pass_rewards());
	the<Huds>().setFightingUIVisible(false);
	hideSceneFigures();
}

void AbyssResultUI::hideCompletely()
{
	the<DungeonController>().leaveDungeon();
}
