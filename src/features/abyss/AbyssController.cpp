#include "features/abyss/AbyssController.h"
#include "battle/fighter/RemoteWalk.h"
#include "config/tables/AbyssCfg.h"
#include "core/Scheduler.h"
#include "features/abyss/AbyssBarrierSelectUI.h"
#include "features/abyss/AbyssEntryUI.h"
#include "features/abyss/AbyssInviteTeammateUI.h"
#include "features/abyss/AbyssPauseUI.h"
#include "features/abyss/AbyssResultUI.h"
#include "features/login/LoginEvents.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/team/TeamFight.h"
#include "net/GameSocket.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "ui/Functions.h"
#include "ui/LackOfRes.h"
#include <utility>

namespace {
class AbyssFight : public TeamFight {
public:
	AbyssFight(const AbyssController &abyss, const TeamRoom::Team &team) : TeamFight(team, 1), abyss(abyss) {}

	ObjId getTeamLeader() override { return abyss.get_leader_id(); }
	// After a reconnect, the hero continues with the life that he had before.
	void adjustHeroAttributes(MainRole &hero) override
	{
		const ObjId id = hero.getInstID();
		if(const auto *self = abyss.get_teammember(id); self && self->battle_attr.hpLim > 0) {
			hero.attr.hpLim = self->battle_attr.hpLim;
			hero.attr.hp = the<SceneController>().get_hp_info(id).value_or(self->battle_attr.hp);
		}
	}
	void onHeroEntered() override
	{
		TeamFight::onHeroEntered();
		abyss.updatePauseDialog();
	}

private:
	const AbyssController &abyss;
};

AbyssFight *currentFight()
{
	return the<SceneFeatures>().getCurrentBout<AbyssFight>();
}
}

void AbyssController::start()
{
	the<Screens>().registerScreen<AbyssEntryUI>();
	the<Functions>().registerCallbacks(FunctionIDS::Abyss, {.anythingToDo = [this] { return isAnySeriesCanPlay(); }});
	the<SceneFeatures>().registerMode({SceneType::stAbyss}, [this] {
		return std::make_shared<AbyssFight>(*this, getTeamInfo() ? *getTeamInfo() : Team());
	});
	preparation = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) {
		if(!currentFight())
			return usedSkills.clear();
		inRoom = false;
		returnsToRoom = true;
	});
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::abyss, [this] {
		if(!std::exchange(returnsToRoom, false) || !getTeamInfo())
			return;
		inRoom = true; // the team still exists after the run
		openRoomScreen();
	});
	entry = the<Event>().Register(ON_ENTER_SCENE, [](int64_t) {
		if(!currentFight())
			AbyssPauseUI::closeDlg();
	});
	cut = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] {
		returnsToRoom = false;
		// The server has removed the disconnected player from the room. It only waits for a reconnect during a run.
		if(getIsInRoom())
			forgetTeam();
	});
	created = roomEvents.connect([this](const RoomEvent &what) {
		if(what.what == RoomEvent::created)
			openRoomScreen();
	});
	subscribeToMessages();
	subscribeToFightMessages();
}

// ---------------------------------------------------------------- available barriers

bool AbyssController::isBarrierCanPlay(int id) const
{
	const AbyssBarrierRow *row = the<AbyssCfg>().getBarrierByID(id);
	return row && the<RoleController>().get_lv() >= row->open_lv &&
		   the<PackController>().get_good_num_by_base_good_id(row->ticket.ticketId) >= row->ticket.requiredNum;
}

bool AbyssController::isSerieCanPlay(int id) const
{
	const AbyssSeriesRow *row = the<AbyssCfg>().getSerie(id);
	return row && the<RoleController>().get_lv() >= row->open_lv &&
		   std::ranges::any_of(the<AbyssCfg>().getBarriersFromSeriesID(id),
							   [this](auto *barrier) { return isBarrierCanPlay(barrier->id); });
}

bool AbyssController::isAnySeriesCanPlay() const
{
	int id = 1; // ids are consecutive
	while(the<AbyssCfg>().getSerie(id) && !isSerieCanPlay(id))
		id++;
	return the<AbyssCfg>().getSerie(id);
}

int AbyssController::getFirstSceneId(int barrier) const
{
	return the<AbyssCfg>().getSceneByBarrier(barrier);
}

std::string AbyssController::getBarrierName(int barrier) const
{
	const AbyssBarrierRow *row = the<AbyssCfg>().getBarrierByID(barrier);
	return row ? row->name : "";
}

// ---------------------------------------------------------------- the team

const DATA_TEAM_MEMBER *AbyssController::get_teammate() const
{
	for(int slot = 1; slot <= countSlots(); slot++)
		if(const auto *it = getMember(slot); it && it->player_id != the<RoleController>().getRoleID())
			return it;
	return nullptr;
}

const DATA_TEAM_MEMBER *AbyssController::get_teammember(ObjId player) const
{
	for(int slot = 1; slot <= countSlots(); slot++)
		if(const auto *it = getMember(slot); it && it->player_id == player)
			return it;
	return nullptr;
}

void AbyssController::openRoomScreen()
{
	if(auto *screen = AbyssInviteTeammateUI::getBuiltInstance())
		screen->showBarrierAndTeam();
	AbyssInviteTeammateUI::showDlg(); // opens the screen, or brings it to the front if the chat covers it
}

void AbyssController::closeRoomScreens()
{
	AbyssInviteTeammateUI::closeDlg();
}

// If the player lacks tickets for the barrier that he has just chosen, show where to get them.
bool AbyssController::handleRefusal(int command, int refusal)
{
	constexpr int NO_TICKETS = 106;
	if(command != SCMD24004::command.number || refusal != NO_TICKETS)
		return false;
	const auto *screen = AbyssBarrierSelectUI::getBuiltInstance();
	if(const AbyssBarrierRow *chosen = screen ? screen->chosenBarrier() : nullptr)
		showLackOfResCfgAlert(chosen->ticket.ticketId);
	return true;
}

// ---------------------------------------------------------------- the run

void AbyssController::subscribeToFightMessages()
{
	constexpr uint8_t PAUSE = 1;
	constexpr double RESULT_AFTER = 2; // seconds until the result is shown
	auto &socket = the<GameSocket>();
	socket.on<SCMD24200>([this](const SCMD24200 &told) {
		paused = told.game_state == PAUSE;
		updatePauseDialog();
	});
	socket.on<SCMD24201>([this](const SCMD24201 &told) {
		rewards = told.rewards;
		AbyssFight *run = currentFight();
		if(!run)
			return;
		run->stopFight();
		const auto show = [run] { run->finish([] { AbyssResultUI::showDlg(); }); };
		the<Scheduler>().delayCall(whileAlive(*run, show), RESULT_AFTER);
	});
	socket.on<SCMD24202>([this](const SCMD24202 &told) { pauseSecondsLeft = told.left_time; });
	socket.on<SCMD24203>(
		[this](const SCMD24203 &told) { usedSkills.insert(told.used_skill_ids.begin(), told.used_skill_ids.end()); });
}

void AbyssController::query_pause_left_time()
{
	the<GameSocket>().send(CCMD24202{});
}

void AbyssController::updatePauseDialog() const
{
	if(!paused)
		return AbyssPauseUI::closeDlg();
	the<BattleCourse>().stopAutoFight();
	if(currentFight())
		for(Obj *it : the<Scene>().getObjs())
			if(it->getType() != ObjType::eMainRole)
				cancelRemoteWalk(*it);
	AbyssPauseUI::showDlg();
}
