/*
 * Keeps the player's wings and the state of the wing trial as the server reports them, and puts
 * wings on the figures in the scene. Requests only send a message; the state changes later, in the
 * handlers that start subscribes. Those handlers also inform the player, fire events for the
 * screens and open TriedWingUI when a trial ends. The remaining times are counted down locally
 * between two lists from the server.
 */
#include "features/wing/WingController.h"
#include "battle/show/Graph.h"
#include "config/tables/WingCfg.h"
#include "core/Log.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "features/wing/TriedWingUI.h"
#include "features/wing/WingEvents.h"
#include "features/wing/WingUI.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/Dress.h"
#include "scene/actors/Role.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"
#include "ui/Screens.h"
#include "ui/Turns.h"
#include "ui/UnwantedTaps.h"

void WingController::start()
{
	the<Screens>().registerScreen<WingUI>();
	the<Screens>().registerScreen<TriedWingUI>();
	looks.start(&DATA_SCENE_USER::wing_id, [this](Role &role, int wingId) { load_wing(role, wingId); });

	auto &socket = the<GameSocket>();
	socket.on<WingList>([this](const WingList &reply) {
		// Each list replaces everything known before, including the times counted down locally.
		curWing = reply.cur_wing_id;
		wings.clear();
		for(auto &wing : reply.acquired_wings)
			wings.insert_or_assign(wing.id, wing);
	});

	socket.on<WingsToggled>([this](const WingsToggled &reply) {
		cclog("receive 28003 ret = %d", reply.ret);
		if(!reportResult(reply))
			return;
		curWing = reply.cur_wing_id;
		showMsg(text(curWing > 0 ? "wing.put_on_wing_success" : "wing.put_off_wing_success"));
		ignoreImpatientTap(*the<Theatre>().stage()); // A second tap would undo the change.
	});
	// Arrives for other players too, so it changes looks and fires the event but leaves `curWing`
	// alone.
	socket.on<PlayerWingsChanged>([this](const PlayerWingsChanged &message) {
		looks.applyWhenSceneLoaded(message.player_id, message.cur_wing_id);
		the<Event>().Trigger(ON_PLAYER_WING_STATE_CHANGE, message.player_id, message.cur_wing_id);
	});
	subscribeToWingTrial();
}

void WingController::subscribeToWingTrial()
{
	auto &socket = the<GameSocket>();
	socket.on<WingTrialStarted>([this](const WingTrialStarted &reply) {
		if(reportResult(reply))
			onTrialStarted();
	});
	socket.on<WingTrialFinished>([this](const WingTrialFinished &message) {
		if(message.ret == 0)
			onTrialEnded();
	});

	socket.on<WingTrialState>([this](const WingTrialState &reply) { triedStatus = reply.tried_status; });
	socket.on<WingTrialOpen>([this](const WingTrialOpen &) {
		// The status must already be known as offered; otherwise the event still fires, but the
		// button keeps leading to WingUI.
		if(triedStatus == TriedStatus::offered)
			opensTrial = true;
		the<Event>().Trigger(ON_TRIED_WING_ICON);
	});
}

void WingController::onTrialStarted()
{
	// Must be set before the screen refreshes, as refresh reads the status from here.
	triedStatus = TriedStatus::taken;
	if(TriedWingUI *screen = TriedWingUI::getBuiltInstance()) {
		screen->refresh();
		ignoreImpatientTap(*the<Theatre>().stage()); // The button now leads to the store.
	}
	showMsg(text("wing.add_tried_wing_success"));
}

void WingController::onTrialEnded()
{
	triedStatus = TriedStatus::ended;
	showMsg(text("wing.del_tried_wing_success"));
	// An open screen is shown anew at once. Otherwise the notice waits for its turn among the
	// other windows.
	if(TriedWingUI::getInstance())
		TriedWingUI::showDlg(); // This queries the server again.
	else
		the<Turns>().enqueue(Turns::wings, [] { TriedWingUI::showDlg(); });
}

void WingController::query_wing_info()
{
	the<GameSocket>().send(RequestWings{});
}

void WingController::changeState(int wingId)
{
	// The same message puts a wing on and takes it off, so a repeated one would cancel the first.
	the<GameSocket>().sendUnlessRepeated(ToggleWings{wingId});
}

void WingController::query_tried_wing()
{
	the<GameSocket>().send(RequestWingTrialState{});
}

void WingController::add_tried_wing()
{
	the<GameSocket>().sendUnlessRepeated(StartWingTrial{});
}

void WingController::del_tried_wing()
{
	the<GameSocket>().send(FinishWingTrial{});
}

const DATA_ACQUIRED_WING_ITEM *WingController::getWingInfo(int wingId) const
{
	// The result points into `wings`, which the next WingList clears. Use it at once and don't
	// store it.
	const auto it = wings.find(wingId);
	return it == wings.end() ? nullptr : &it->second;
}

int WingController::getWingRemainTime(int wingId) const
{
	const auto *info = getWingInfo(wingId);
	return info ? info->remain_time : 0;
}

int WingController::get_wing_stren_add() const
{
	// Takes the wing from the role's data, not from `curWing`.
	return the<WingCfg>().getWingSpecAttribute(the<RoleController>().get_wing_id(), WING_SPEC_ATTR_STREN_ADD);
}

void WingController::start_count_down()
{
	// A repeated call leaves the running timer and its rhythm as they are.
	if(countdownTimer.isRunning())
		return;
	countdownTimer = the<Timers>().every(1, [this](double) {
		// Stops at 0: a wing with 1 left goes to 0 and stays there until a new list arrives.
		for(auto &[id, wing] : wings)
			wing.remain_time = std::max(0, wing.remain_time - 1);
	});
}

void WingController::load_wing(Graph &figure, int wingId) const
{
	const WingRow *row = wingId > 0 ? the<WingCfg>().get(wingId) : nullptr;
	if(row)
		cclog("load wing %d, res_id %d", wingId, row->res_id);
	else if(wingId > 0)
		ccerr("unknown base wing for id %d", wingId);
	// An unknown id is logged and then treated like 0, so the figure loses its previous wing
	// instead of keeping a wrong one.
	attachResource(figure, "chibang_duiwei", row ? row->res_id : 0);
}
