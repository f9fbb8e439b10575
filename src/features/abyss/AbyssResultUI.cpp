#include "features/abyss/AbyssResultUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "features/abyss/AbyssController.h"
#include "features/dungeon/DungeonController.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "ui/Icons.h"
#include "ui/Portraits.h"
#include "ui/widgets/List.h"

void AbyssResultUI::initUI()
{
	constexpr int RAYS = 63, GO_ON = 204, ACROSS = 4, DOWN = 3;
	constexpr float RAYS_SCALE = 1.5f;
	on("onClose", [this] { hideDlg(true); });
	const auto rays = SceneEffect::create(RAYS, {.removes = false});
	rays->setScale(RAYS_SCALE);
	node("nodeEffect").add(rays);
	if(const auto half = createMainRoleHalf())
		node("nodeRoleHalf").add(half);
	node("nodeTips").add(RoleGraph::create(GO_ON));
	auto &list = List<RewardItem>::in(
		node("nodeRewards"),
		{.repeat_x = ACROSS, .repeat_y = DOWN, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	list.set_data(the<AbyssController>().get_pass_rewards());
	the<Huds>().setFightingUIVisible(false);
	if(Node *people = the<Game>().layer(LayerOrder::eObjLayer))
		people->setVisible(false); // until the next scene
}

void AbyssResultUI::hideCompletely()
{
	the<DungeonController>().leaveDungeon();
}
