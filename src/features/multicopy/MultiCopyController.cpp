/*
 * Holds what the client knows about team dungeons: open rooms, matchmaking, sweeps and the current
 * run. Requests go out through GameSocket; the handlers that start() registers store each reply
 * before they raise a signal, so a listener can rely on the getters. During a fight, DungeonFight
 * and TeamHurtRank take damage and results from this controller. onFightBegins and the messages
 * about victory or defeat set the flags by which onReturnedToTown decides what to open.
 */
#include "features/multicopy/MultiCopyController.h"
#include "config/tables/DungeonCfg.h"
#include "config/tables/MultiCopyCfg.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/KeyValueStore.h"
#include "features/chat/ChatUI.h"
#include "features/dungeon/SweepBoard.h"
#include "features/friend/FriendController.h"
#include "features/login/LoginEvents.h"
#include "features/multicopy/MultiCopyMatchingUI.h"
#include "features/multicopy/MultiCopyUI.h"
#include "features/role/RoleController.h"
#include "features/team/TeamFight.h"
#include "hud/Hud.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/SceneEvents.h"
#include "scene/Victory.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include "ui/widgets/HurtRank.h"
#include <utility>

namespace {
constexpr uint8_t SYSTEM_TYPE = TeamSysType::team_dungeon;

// The ranking by damage. Like the HUD, it stays on the screen through all maps of a run.
class TeamHurtRank : public HurtRank {
public:
	TeamHurtRank()
	{
		// The handler uses `this`, so the subscription is a member and lasts no longer than the
		// panel.
		hurtInfoSubscription = the<MultiCopyController>().hurtInfoChanged.connect(
			[this](const TeamDungeonDamageRanking &hurtInfo) { updateHurtRankList(hurtInfo); });
	}

private:
	Subscription hurtInfoSubscription;
};

class DungeonFight : public TeamFight {
public:
	using TeamFight::TeamFight;

	void onHeroEntered() override // the fight begins once all players have entered
	{
		TeamFight::onHeroEntered();
		waitForOtherPlayers([this] {
			// If the screen isn't locked, the others began to fight before this player arrived, so the sign is skipped.
			const bool hasWaited = the<ScreenLock>().isLocked();
			// Unlock only after hasWaited has been read, or it would be false for everyone and the
			// start sign would never appear.
			the<ScreenLock>().unlockScreen();
			if(hasWaited && showsReadySign())
				showStartSign([] {});
		});
	}

	void addHudPanels(Hud &hud) override
	{
		TeamFight::addHudPanels(hud);
		hud.node("nodeWorldBossRank").addNew<TeamHurtRank>();
	}

	// Shows the barrier's rewards, the player's share of the damage, and his rank by damage.
	Victory getVictoryRewards() override
	{
		const TeamDungeonDamageRanking &hurtInfo = the<MultiCopyController>().getHurtInfo();
		// hurt_rate is in hundredths of a percent, and the fraction is dropped: 3456 becomes
		// "34%".
		const std::string percentage = std::to_string(hurtInfo.hurt_rate / 100) + "%";
		Victory victory{.leftText = std::to_string(hurtInfo.hurt) + " (" + percentage + ")",
						.rightText = std::to_string(hurtInfo.rank),
						.isTeamResult = true};

		// Without a row for the barrier, the result still shows damage and rank, just no rewards.
		const TeamBarrierRow *row = the<MultiCopyCfg>().get_barrier(team.barrier_id);
		if(!row)
			return victory;
		victory.rewards = rewardsStrToRewardItems(row->reward);
		if(the<MultiCopyController>().wasFirstVictory())
			victory.rewards = merge_rewards({victory.rewards, rewardsStrToRewardItems(row->first_reward)});
		return victory;
	}
};

// Null when the current scene isn't a team dungeon, so check the result before use.
DungeonFight *currentFight()
{
	return the<SceneFeatures>().getCurrentBout<DungeonFight>();
}

// The server doesn't say whether this was the first pass. Returns true if this device has not recorded a pass before.
bool recordPass(int barrier)
{
	const std::string player = std::to_string(the<RoleController>().getRoleID().value());
	// The key contains the role, so that several roles on one device have separate records: role
	// 1001 and barrier 12 give "TeamDungeonPassed_1001_12".
	const std::string key = fillPlaceholders("TeamDungeonPassed_%s_%d", {player, barrier});
	// Read before the write below, which makes every later call for this barrier return false.
	const bool isFirstPass = !the<KeyValueStore>().getBool(key);
	the<KeyValueStore>().setBool(key, true);
	return isFirstPass;
}
}

void MultiCopyController::start()
{
	the<Screens>().registerScreen<MultiCopyUI>();
	the<SceneFeatures>().registerMode({SceneType::stTeamDungeon}, [this] {
		// Runs for each map. If the team breaks up during a run, later maps keep the `fighters` of
		// the earlier ones. Only the first map falls back to an empty team, so that nobody is left
		// over from the previous run.
		mapsEntered++;
		const bool isFirstMap = mapsEntered == 1;
		if(getTeamInfo())
			fighters = *getTeamInfo();
		else if(isFirstMap)
			fighters = Team();
		return std::make_shared<DungeonFight>(fighters, mapsEntered);
	});
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::teamDungeon, [this] { onReturnedToTown(); });

	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) {
		// A scene without a DungeonFight ends the run, and resetting the counter makes the next
		// map number 1 again. Between two maps of a run the counter must stay.
		inFight = currentFight() != nullptr;
		if(inFight)
			ChatUI::closeDlg();
		else
			mapsEntered = 0;
	});
	disconnectSubscription = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] {
		// The team and the sweep don't outlive the connection. With reopensScreen cleared, a later
		// return to town opens nothing.
		forgetTeam();
		reopensScreen = false;
		sweeping = false;
	});
	roomSubscription = roomEvents.connect([this](const RoomEvent &event) {
		const bool isInNewRoom = event.what == RoomEvent::created || event.what == RoomEvent::entered;
		if(isInNewRoom && !MultiCopyUI::getInstance())
			openRoomScreen(); // the player had closed the screen before the reply came
	});

	subscribeToMessages();
	subscribeToRooms();
	subscribeToMatching();
	subscribeToSweeps();
	subscribeToFight();
}

// Returns the scene of the barrier's first map, or 0 if the config has no such dungeon.
int MultiCopyController::getFirstSceneId(int barrier) const
{
	const DungeonRow *firstDungeon = the<DungeonCfg>().getBaseDungeon(barrier, 1);
	return firstDungeon ? firstDungeon->scene_res_id : 0;
}

std::string MultiCopyController::getBarrierName(int barrier) const
{
	const TeamBarrierRow *row = the<MultiCopyCfg>().get_barrier(barrier);
	return row ? row->name : "";
}

void MultiCopyController::openRoomScreen()
{
	MultiCopyMatchingUI::closeDlg(); // the search for a team is over
	if(MultiCopyUI *screen = MultiCopyUI::getBuiltInstance())
		screen->showEnteredRoom();
	MultiCopyUI::showDlg(); // brings the screen to the front: the chat may cover it
}

void MultiCopyController::closeRoomScreens()
{
	MultiCopyUI::closeDlg();
}

bool MultiCopyController::reopenOwnRoom(int id)
{
	// Without a team, or with the id of another one, nothing changes and the caller has to handle
	// the room itself.
	if(!getTeamInfo() || getTeamInfo()->id != id)
		return false;
	inRoom = true;
	openRoomScreen();
	return true;
}

// ---------------------------------------------------------------- the open rooms

void MultiCopyController::queryAllTeam()
{
	the<GameSocket>().send(RequestTeamRooms{SYSTEM_TYPE});
}
void MultiCopyController::disable_room_notification()
{
	the<GameSocket>().send(UnsubscribeFromTeamRooms{SYSTEM_TYPE});
}
void MultiCopyController::requestRemainTimes()
{
	the<GameSocket>().send(RequestTeamDungeonEntries{});
}

// 0 can mean that the runs are used up, but also that the reply to requestRemainTimes hasn't
// arrived or doesn't list the barrier.
int MultiCopyController::get_remain_times(int barrierId) const
{
	const auto it = std::ranges::find(remainingRuns, barrierId, &DATA_TEAM_DUNGEON_REMAIN_TIMES_INFO::barrier_id);
	return it == remainingRuns.end() ? 0 : it->remain_times;
}

void MultiCopyController::subscribeToRooms()
{
	auto &socket = the<GameSocket>();

	socket.on<TeamRoomList>([this](const TeamRoomList &list) {
		// Other team systems use the same messages, so each handler drops those that aren't about
		// team dungeons.
		if(list.sys_type != SYSTEM_TYPE)
			return;
		openRooms = list.team_infos;
		roomsChanged();
	});

	socket.on<TeamRoomListChanged>([this](const TeamRoomListChanged &room) {
		if(room.sys_type == SYSTEM_TYPE)
			onRoomChanged(room);
	});

	socket.on<TeamDungeonEntries>([this](const TeamDungeonEntries &reply) { remainingRuns = reply.info_list; });
}

void MultiCopyController::onRoomChanged(const TeamRoomListChanged &room)
{
	// CHANGED is 2, and each flag other than 1 and 2 means that the room has closed. Changing or
	// closing a room whose id isn't in the list has no effect.
	enum : uint8_t { ADDED = 1, CHANGED };
	const auto hasSameId = [&](auto &openRoom) { return openRoom.id == room.team_info.id; };
	if(room.flag == ADDED) {
		openRooms.push_back(room.team_info);
	} else if(room.flag == CHANGED) {
		std::ranges::replace_if(openRooms, hasSameId, room.team_info);
	} else {
		const auto closedRoom = std::ranges::find_if(openRooms, hasSameId);
		if(closedRoom != openRooms.end())
			openRooms.erase(closedRoom);
	}
	roomsChanged();
}

// ---------------------------------------------------------------- matchmaking

void MultiCopyController::startMatching(const std::vector<int> &barrierIds)
{
	// matchingState stays as it is until the server confirms, so a refused request needs no
	// undoing.
	the<GameSocket>().sendUnlessReplyPending(StartTeamDungeonMatching{SYSTEM_TYPE, barrierIds});
}
void MultiCopyController::stopMatching()
{
	the<GameSocket>().send(StopTeamDungeonMatching{SYSTEM_TYPE});
}

void MultiCopyController::subscribeToMatching()
{
	const auto setMatchingState = [this](MatchingStateType::Value newState) {
		matchingState = newState;
		matchingChanged();
	};
	auto &socket = the<GameSocket>();

	socket.on<TeamDungeonMatchingStarted>([setMatchingState](const TeamDungeonMatchingStarted &reply) {
		// The system is checked first, so that reportResult isn't called for replies meant for
		// other team systems.
		if(reply.sys_type == SYSTEM_TYPE && reportResult(reply))
			setMatchingState(MatchingStateType::waiting);
	});

	socket.on<TeamDungeonMatchingStopped>([setMatchingState](const TeamDungeonMatchingStopped &reply) {
		// A refusal isn't passed to reportResult here; the state simply stays `waiting`.
		if(reply.sys_type == SYSTEM_TYPE && reply.ret == 0)
			setMatchingState(MatchingStateType::init);
	});

	socket.on<TeamDungeonMatched>([this](const TeamDungeonMatched &match) {
		if(match.sys_type != SYSTEM_TYPE)
			return;
		MultiCopyMatchingUI::closeDlg();
		// The leader gets `created` and the others `entered`. Either event makes the handler in
		// start() open the room if the player has closed the screen.
		if(tryEnterRoom(match.team_info))
			triggerRoomEvent(isLeader() ? RoomEvent::created : RoomEvent::entered);
	});
}

// ---------------------------------------------------------------- sweeps

void MultiCopyController::startSweep(int barrierId, int runCount)
{
	// The count is set only if the request was really sent, so a repeated tap can't overwrite that
	// of the pending one. runCount has to fit into 16 bits, that is, be at most 32767.
	if(the<GameSocket>().sendUnlessReplyPending(StartTeamDungeonSweep{barrierId, int16_t(runCount)}))
		sweepsLeft = runCount;
}
void MultiCopyController::cancelSweep()
{
	the<GameSocket>().send(StopTeamDungeonSweep{});
}

void MultiCopyController::subscribeToSweeps()
{
	const auto setSweeping = [this](bool isSweeping) {
		sweeping = isSweeping;
		sweepChanged();
	};
	auto &socket = the<GameSocket>();

	socket.on<TeamDungeonSweepStarted>([setSweeping](const TeamDungeonSweepStarted &reply) {
		if(reportResult(reply))
			setSweeping(true);
	});

	socket.on<TeamDungeonSweepStopped>([setSweeping](const TeamDungeonSweepStopped &reply) {
		if(reportResult(reply))
			setSweeping(false);
	});

	socket.on<TeamDungeonRunSwept>([this](const TeamDungeonRunSwept &run) {
		// A swept run counts as a pass too, so a later victory on this barrier isn't taken for the
		// first one.
		recordPass(run.barrier_id);
		// The server's count replaces the local one. In a sweep of 3 runs, 2 and 1 keep `sweeping`
		// true and 0 ends it. sweepChanged isn't raised for that end, so listeners of runSwept
		// have to check getIsSweeping.
		sweepsLeft = run.sweep_remain_num;
		sweeping = sweepsLeft > 0;
		const auto barrierRuns =
			std::ranges::find(remainingRuns, run.barrier_id, &DATA_TEAM_DUNGEON_REMAIN_TIMES_INFO::barrier_id);
		if(barrierRuns != remainingRuns.end())
			barrierRuns->remain_times = run.remain_times;

		const RewardItems items = run.reward_items;
		// The sums grow across runs, and across sweeps as well, until clearSweepReward is called.
		for(auto &item : items)
			SweepBoard::addToSums(sweepRewards, item);
		runSwept(items);
	});
}

// ---------------------------------------------------------------- the fight

void MultiCopyController::onFightBegins()
{
	// Set before the scene changes; from then on, the handler of ON_ENTER_SCENE_PREPARE keeps it
	// up to date.
	inFight = true;
	reopensScreen = true;
	hasWon = false; // forget the result of the previous fight
}

void MultiCopyController::subscribeToFight()
{
	auto &socket = the<GameSocket>();

	socket.on<TeammateLeftDungeon>([](const TeammateLeftDungeon &teammate) {
		showFailMsg(teammate.player_name + text("multiCopy.teammate_quit_fight"));
	});

	socket.on<TeamDungeonDamageRanking>([this](const TeamDungeonDamageRanking &message) {
		// Kept as well as passed on, because getVictoryRewards reads the last ranking when the
		// fight is over.
		hurtInfo = message;
		hurtInfoChanged(hurtInfo);
	});

	socket.on<TeamDungeonWon>([this](const TeamDungeonWon &) {
		hasWon = true;
		// Has to come before showCampaignResult: the rewards shown there depend on
		// wasFirstVictory. `fighters` is used because the room's team may be gone by now.
		firstVictory = recordPass(fighters.barrier_id);
		// The player may have left the fight already; then the result is only remembered.
		if(currentFight())
			currentFight()->showCampaignResult(true);
	});

	// Only stored here; the question waits until the player is back in town.
	socket.on<TeammatesToBefriend>([this](const TeammatesToBefriend &message) { possibleFriends = message; });

	socket.on<TeamDungeonLost>([this](const TeamDungeonLost &) {
		hasWon = false;
		if(currentFight())
			currentFight()->showCampaignResult(false);
	});
}

// After a victory, the player returns to the room of his team.
void MultiCopyController::onReturnedToTown()
{
	if(!reopensScreen)
		return;
	// Cleared at once, so that each fight reopens the screen at most once.
	reopensScreen = false;
	// Needs both a team that still exists and a victory: after a defeat the screen opens outside
	// the room even if the team is still together.
	inRoom = getTeamInfo() && hasWon;
	MultiCopyUI::showDlg();

	// Takes the list and empties the member in one step, so that the same teammates aren't
	// suggested again after the next fight.
	const auto teammates = std::exchange(possibleFriends, {});
	if(teammates && !teammates->friend_infos.empty())
		askToAddFriends(*teammates);
}

void MultiCopyController::askToAddFriends(const TeammatesToBefriend &teammates) const
{
	// The callback gets its own copy of the names, because `teammates` is gone by the time the
	// player answers. For the question they are quoted and joined, as in "Ann","Bob".
	std::vector<std::string> names;
	std::string quotedNames;
	for(auto &teammate : teammates.friend_infos) {
		names.push_back(teammate.name);
		if(!quotedNames.empty())
			quotedNames += ",";
		quotedNames += "\"" + teammate.name + "\"";
	}

	const std::string question =
		text("multiCopy.confirm_add_friends", quotedNames, getBarrierName(teammates.barrier_id));
	showAlert(AlertOKCancel{.content = question,
							.okCallback = [names] { the<FriendController>().requestAddFriendList(names); }});
}

MultiCopyController &teamDungeons()
{
	return the<MultiCopyController>();
}
