#include "features/guardbarrier/GuardBarrierResult.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "features/dungeon/DungeonController.h"
#include "features/guardbarrier/GuardBarrierController.h"
#include "hud/Huds.h"
#include "ui/Icons.h"
#include "ui/ResultLook.h"
#include "ui/widgets/List.h"

void GuardBarrierResult::initUI()
{
	onButton("onClose", [this] { hideDlg(true); });

	const bool isLampBurning = !the<GuardBarrierController>().isRunLost();
	node<Label>("ttfTitle").setText(text(isLampBurning ? "guard_barrier.lamp_burns" : "guard_barrier.lamp_out"));
	node("nodeFlame").setVisible(isLampBurning);
	showHeroInRays(node("nodeEffect"), node("nodeHalf"));
	node("nodeEffect").setVisible(isLampBurning);

	// The button to continue is shown after a delay, since the player may still be tapping the attack buttons.
	constexpr int CONTINUE_FIGURE = 204;
	constexpr double CONTINUE_DELAY = 1.5; // seconds
	node("nodeTips").add(RoleGraph::create(CONTINUE_FIGURE));
	for(const char *part : {"nodeTips", "nodeGoOn"}) {
		node(part).setVisible(false);
		node(part).run(sequence(wait(CONTINUE_DELAY), ::show()));
	}

	the<Huds>().setFightingUIVisible(false);
	the<Huds>().setDisableButtons(true); // also closes the alert that asks whether to leave
	hideSceneFigures();
	// The rewards for the last wave may arrive after this screen has opened.
	keepSubscription(the<Event>().Register(GUARD_BARRIER_UPDATE_REWARD_INFO, [this] { refresh(); }));
}

void GuardBarrierResult::refresh()
{
	Node &listParent = node("nodeList");
	listParent.removeChildren();
	auto &list = List<RewardItem>::createIn(
		listParent, {.repeat_x = 4, .repeat_y = 3, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	list.set_data(the<GuardBarrierController>().getAccRewardItems());
}

void GuardBarrierResult::hideCompletely()
{
	the<DungeonController>().leaveDungeon();
}
