/*
 * Runs the client's side of the abyss, from the check whether a barrier can be played to the
 * result after a run. start registers the fight mode and subscribes to scene, socket, room and
 * server events, and these drive nearly everything else. Two flags follow the team: inRoom holds
 * while it waits in the room, and returnsToRoom is set on entering a fight so that the room
 * reappears in town. Server messages fill paused, rewards, usedSkills and the seconds left, which
 * the screens read back through the getters.
 */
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
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "ui/Functions.h"
#include "ui/LackOfRes.h"

namespace {
class AbyssFight : public TeamFight {
public:
	AbyssFight(const AbyssController &abyss, const TeamRoom::Team &team) : TeamFight(team, 1), abyss(abyss) {}

	// Asks the controller at each call, not the team given to the constructor, so a leader who
	// changes during the run is noticed.
	ObjId getTeamLeader() override { return abyss.get_leader_id(); }

	// After a reconnect, the hero continues with the life that he had before.
	void adjustHeroAttributes(MainRole &hero) override
	{
		const ObjId id = hero.getInstID();
		const DATA_TEAM_MEMBER *member = abyss.get_teammember(id);
		// Without a positive life limit there is nothing to restore, and the hero keeps the
		// attributes he already has.
		if(!member || member->battle_attr.hpLim <= 0)
			return;
		hero.attr.hpLim = member->battle_attr.hpLim;
		// The life known to the scene wins over the one stored with the team member, which is only
		// the fallback.
		hero.attr.hp = the<SceneController>().get_hp_info(id).value_or(member->battle_attr.hp);
	}

	void onHeroEntered() override
	{
		TeamFight::onHeroEntered();
		// The pause message may have arrived before the hero entered, so the stored state is
		// applied again here.
		abyss.applyPauseState();
	}

private:
	const AbyssController &abyss;
};

AbyssFight *getCurrentFight()
{
	return the<SceneFeatures>().getCurrentBout<AbyssFight>();
}
}

void AbyssController::start()
{
	the<Screens>().registerScreen<AbyssEntryUI>();
	the<Functions>().registerCallbacks(FunctionIDS::Abyss, {.anythingToDo = [this] { return isAnySeriesCanPlay(); }});
	the<SceneFeatures>().registerMode({SceneType::stAbyss}, [this] {
		// Without a team, the fight starts with an empty one instead of dereferencing null.
		return std::make_shared<AbyssFight>(*this, getTeamInfo() ? *getTeamInfo() : Team());
	});
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::abyss, [this] { returnToRoom(); });

	scenePreparations = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) {
		// Used skills are forgotten on entering a scene without an abyss fight. They survive a
		// change of scene within the run, which keeps each skill to one use per run.
		if(!getCurrentFight())
			return usedSkills.clear();
		// The team has left the room for the fight but still exists. With inRoom false, the
		// disconnect handler below keeps the team during a run.
		inRoom = false;
		returnsToRoom = true;
	});

	sceneEntries = the<Event>().Register(ON_ENTER_SCENE, [](int64_t) {
		if(!getCurrentFight())
			AbyssPauseUI::closeDlg();
	});

	disconnects = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] {
		returnsToRoom = false;
		// The server has removed the disconnected player from the room. It only waits for a reconnect during a run.
		if(getIsInRoom())
			forgetTeam();
	});

	roomCreations = roomEvents.connect([this](const RoomEvent &event) {
		if(event.what == RoomEvent::created)
			openRoomScreen();
	});

	subscribeToMessages();
	subscribeToFightMessages();
}

// Shows the room again after a run, because the team still exists.
void AbyssController::returnToRoom()
{
	// The flag is copied and cleared first, so one run reopens the room at most once, and a later
	// return to town does nothing.
	const bool hasFinishedRun = returnsToRoom;
	returnsToRoom = false;
	if(!hasFinishedRun || !getTeamInfo())
		return;
	inRoom = true;
	openRoomScreen();
}

// ---------------------------------------------------------------- available barriers

bool AbyssController::isBarrierCanPlay(int id) const
{
	const AbyssBarrierRow *row = the<AbyssCfg>().getBarrierByID(id);
	if(!row || the<RoleController>().get_lv() < row->open_lv)
		return false;
	const int ownedTickets = the<PackController>().get_good_num_by_base_good_id(row->ticket.ticketId);
	return ownedTickets >= row->ticket.requiredNum;
}

bool AbyssController::isSerieCanPlay(int id) const
{
	const AbyssSeriesRow *row = the<AbyssCfg>().getSerie(id);
	if(!row || the<RoleController>().get_lv() < row->open_lv)
		return false;
	// The series' own level is not enough: at least one of its barriers must also pass both the
	// level and the ticket check.
	return std::ranges::any_of(the<AbyssCfg>().getBarriersFromSeriesID(id),
							   [this](auto *barrier) { return isBarrierCanPlay(barrier->id); });
}

bool AbyssController::isAnySeriesCanPlay() const
{
	// The loop ends at the first id without a row, so a gap would hide all later series: with ids
	// 1, 2 and 4, series 4 is never checked.
	for(int id = 1; the<AbyssCfg>().getSerie(id); id++) // ids are consecutive
		if(isSerieCanPlay(id))
			return true;
	return false;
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
	for(int slot = 1; slot <= countSlots(); slot++) {
		// Slots count from 1, and a slot may be empty, hence the null check.
		const DATA_TEAM_MEMBER *member = getMember(slot);
		if(member && member->player_id != the<RoleController>().getRoleID())
			return member;
	}
	return nullptr;
}

const DATA_TEAM_MEMBER *AbyssController::get_teammember(ObjId player) const
{
	for(int slot = 1; slot <= countSlots(); slot++) {
		const DATA_TEAM_MEMBER *member = getMember(slot);
		if(member && member->player_id == player)
			return member;
	}
	return nullptr;
}

void AbyssController::openRoomScreen()
{
	// A screen that is already built has to be refreshed here. A new one fills itself in its
	// initUI.
	if(auto *screen = AbyssInviteTeammateUI::getBuiltInstance())
		screen->showBarrierAndTeam();
	AbyssInviteTeammateUI::showDlg(); // opens the screen, or brings it to the front if the chat covers it
}

// The team is kept: the server may have refused because the fight is about to begin.
void AbyssController::closeRoomScreens()
{
	inRoom = false; // otherwise the closing screen would ask again to leave
	AbyssInviteTeammateUI::closeDlg();
}

// If the player lacks tickets for the barrier that he has just chosen, show where to get them.
bool AbyssController::handleRefusal(int command, int refusal)
{
	constexpr int NO_TICKETS = 106;
	if(command != TeamRoomCreated::command.number || refusal != NO_TICKETS)
		return false;

	const auto *screen = AbyssBarrierSelectUI::getBuiltInstance();
	const AbyssBarrierRow *chosenBarrier = screen ? screen->chosenBarrier() : nullptr;
	if(chosenBarrier)
		showLackOfResCfgAlert(chosenBarrier->ticket.ticketId);
	// The refusal counts as handled even if the selection screen is gone and no ticket can be
	// named.
	return true;
}

// ---------------------------------------------------------------- the run

void AbyssController::subscribeToFightMessages()
{
	constexpr uint8_t PAUSED = 1;
	auto &socket = the<GameSocket>();
	socket.on<AbyssPauseChanged>([this](const AbyssPauseChanged &message) {
		paused = message.game_state == PAUSED;
		applyPauseState();
	});

	socket.on<AbyssResult>([this](const AbyssResult &message) {
		// Stored before endRun, because the result screen reads the rewards from here when it
		// opens.
		rewards = message.rewards;
		endRun();
	});

	socket.on<AbyssPauseTime>([this](const AbyssPauseTime &message) { pauseSecondsLeft = message.left_time; });
	socket.on<AbyssSkillsUsed>([this](const AbyssSkillsUsed &message) {
		usedSkills.insert(message.used_skill_ids.begin(), message.used_skill_ids.end());
	});
}

void AbyssController::endRun()
{
	constexpr double PAUSE_BEFORE_RESULT = 2; // seconds
	AbyssFight *fight = getCurrentFight();
	// The result can arrive when no abyss fight is running any more. The rewards are then kept,
	// but no result is shown.
	if(!fight)
		return;
	fight->stopFight();
	const auto showResult = [fight] { fight->finish([] { AbyssResultUI::showDlg(); }); };
	// The lambda holds a bare pointer to the fight, so whileAlive ties the delayed call to the
	// fight's lifetime. The fight stops at once, and the result follows two seconds later.
	the<Scheduler>().delayCall(whileAlive(*fight, showResult), PAUSE_BEFORE_RESULT);
}

void AbyssController::query_pause_left_time()
{
	the<GameSocket>().send(RequestAbyssPauseTime{});
}

void AbyssController::applyPauseState() const
{
	if(!paused)
		return AbyssPauseUI::closeDlg();

	the<BattleOutcome>().stopAutoFight();
	// Other figures may still be walking towards a target received earlier, so their walks are
	// cancelled. The player's own hero is left out, since he does not walk by remote command.
	if(getCurrentFight())
		for(Obj *obj : the<Scene>().getObjs())
			if(obj->getType() != ObjType::eMainRole)
				cancelRemoteWalk(*obj);
	AbyssPauseUI::showDlg();
}
