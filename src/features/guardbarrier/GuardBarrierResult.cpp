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
	constexpr int GO_ON = 204;
	constexpr double TIPS_DELAY = 1.5; // seconds
	onButton("onClose", [this] { hideDlg(true); });
	const bool burns = !the<GuardBarrierController>().isRunLost();
	node<Label>("ttfTitle").setText(text(burns ? "guard_barrier.lamp_burns" : "guard_barrier.lamp_out"));
	node("nodeFlame").setVisible(burns);
	showHeroInRays(node("nodeEffect"), node("nodeHalf"));
	node("nodeEffect").setVisible(burns);
	node("nodeTips").add(RoleGraph::create(GO_ON));
	// Shown after a delay: the player may still be tapping the attack buttons.
	for(const char *place : {"nodeTips", "nodeGoOn"}) {
		node(place).setVisible(false);
		node(place).run(sequence(wait(TIPS_DELAY), ::show()));
	}
	the<Huds>().setFightingUIVisible(false);
	the<Huds>().setDisableButtons(true); // also closes the alert that asks whether to leave
	hideSceneFigures();
	// The rewards for the last wave may arrive after this screen has opened.
	keepSubscription(the<Event>().Register(GUARD_BARRIER_UPDATE_REWARD_INFO, [this] { refresh(); }));
}

void GuardBarrierResult::refresh()
{
	constexpr int ACROSS = 4, DOWN = 3;
	Node &place = node("nodeList");
	place.removeChildren();
	auto &list = List<RewardItem>::createIn(
		place, {.repeat_x = ACROSS, .repeat_y = DOWN, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	list.set_data(the<GuardBarrierController>().getAccRewardItems());
}

void GuardBarrierResult::hideCompletely()
{
	the<DungeonController>().leaveDungeon();
}
