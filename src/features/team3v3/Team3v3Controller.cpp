/*
 * Keeps the player's side of the three-against-three battle: requests go out to the server, and
 * its messages become state that the screens and the fight read. start() has to run first, because
 * it makes the subscriptions through which the replies arrive. Matching, alone or as a team, ends
 * with FlagBattleMatched, which stores both teams in `match`; the factory registered in start()
 * builds the FlagFight from it. `inRoom`, `inFight` and `matchingState` change at different
 * moments, so code that sets one must consider the others.
 */
#include "features/team3v3/Team3v3Controller.h"
#include "core/MultiLang.h"
#include "features/chat/ChatController.h"
#include "features/login/LoginEvents.h"
#include "features/recharge/RechargeController.h"
#include "features/role/RoleController.h"
#include "features/team3v3/FlagFight.h"
#include "features/team3v3/Team3v3Entry.h"
#include "features/team3v3/Team3v3FightingUI.h"
#include "features/team3v3/Team3v3MatchingUI.h"
#include "features/team3v3/Team3v3ResultUI.h"
#include "features/team3v3/Team3v3TeamUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"

namespace {
// Null unless the current bout is a FlagFight. Messages about the fight can arrive outside it, so
// callers test the result.
FlagFight *currentFight()
{
	return the<SceneFeatures>().getCurrentBout<FlagFight>();
}
}

void Team3v3Controller::start()
{
	the<Screens>().registerScreen<Team3v3Entry>();
	the<Huds>().registerHud<Team3v3FightingUI>();
	const auto isOpenNow = [this] { return isOpen(); };
	the<Functions>().registerCallbacks(FunctionIDS::Team3v3, {.hasLiveEvent = isOpenNow, .isInSeason = isOpenNow});

	// Without a match there are no teams to show, so the factory returns null. The fight gets its
	// own copy of `match`, and a later match can't change a running fight.
	the<SceneFeatures>().registerMode({SceneType::stTeam3V3}, [this]() -> std::shared_ptr<SceneFeature> {
		return match ? std::make_shared<FlagFight>(*match) : nullptr;
	});
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::team3v3, {SceneType::stTeam3V3},
											  [] { Team3v3Entry::showDlg(); });

	// `inFight` is worked out anew at each scene change, which also clears it after a fight left
	// early. A team that is still in its room survives the change; after a match `inRoom` is
	// false, so the team is dropped on the way out of the fight.
	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) {
		inFight = currentFight() != nullptr;
		if(!inFight && !inRoom)
			forgetTeam(); // The team breaks up after its fight.
	});
	// `match` is deliberately left alone here: the factory above needs it if the player comes back
	// into the fight's scene.
	disconnectSubscription = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] {
		forgetTeam();
		inFight = false;
		setMatchingState(MatchingStateType::init);
	});
	// Whoever leaves the room, for whatever reason, is no longer matching with that team, so the
	// state returns to init.
	roomSubscription = roomEvents.connect([this](const RoomEvent &event) {
		if(event.what == RoomEvent::created)
			openRoomScreen();
		if(event.what == RoomEvent::left)
			resetMatchingStateSilently();
	});

	subscribeToMessages();
	subscribeToMatching();
	subscribeToFight();
	auto &socket = the<GameSocket>();
	socket.on<FlagBattleState>([this](const FlagBattleState &reply) { entryInfo = reply; });
	socket.on<FlagBattleRanking>([this](const FlagBattleRanking &reply) { rankItems = reply.rank_items; });
	socket.on<GuildInvitedToFlagBattle>([](const GuildInvitedToFlagBattle &reply) {
		if(reportResult(reply))
			showMsg(text("team_mgmt.invite_all_success"));
	});
	// Any value but 1 counts as closed. `open` is set before the event, so that listeners asking
	// isOpen() get the new value.
	socket.on<FlagBattleOpen>([this](const FlagBattleOpen &state) {
		open = state.is_open == 1;
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});
}

void Team3v3Controller::query_entry_ui()
{
	send(RequestFlagBattleState{});
}
void Team3v3Controller::requestRankInfo()
{
	send(RequestFlagBattleRanking{});
}
void Team3v3Controller::send_guild_invitation()
{
	send(InviteGuildToFlagBattle{});
}

// ---------------------------------------------------------------- the team

void Team3v3Controller::createTeam(bool forGold)
{
	if(inFight) // The player is about to enter a fight. After it there would be no screen to leave the new team.
		return;
	// Set before the server replies, because the room's screen opens on RoomEvent::created and
	// need_gold() should be right by then.
	isGoldenMatch = forGold;
	createRoom(NO_BARRIER, forGold);
}

int Team3v3Controller::getFirstSceneId(int) const
{
	return TEAM_3V3_SCENE_ID;
}

void Team3v3Controller::openRoomScreen()
{
	Team3v3TeamUI::showDlg();
}

std::string Team3v3Controller::getInvitationText(const TeamInvitation &invitation) const
{
	if(invitation.gold > 0)
		return text("3v3.golden_match_invitation_notification", invitation.inviter_name, invitation.gold);
	return text("3v3.invitation_notification", invitation.inviter_name);
}

void Team3v3Controller::askToAcceptInvitation(const TeamInvitation &invitation)
{
	// Stored before the question is asked, so need_gold() already fits the invitation when the
	// player answers. It stays changed even if he declines.
	isGoldenMatch = invitation.gold > 0;
	TeamRoom::askToAcceptInvitation(invitation);
}

void Team3v3Controller::onClickChatInvitation(const std::string &inviter_name, int team_id, int gold)
{
	// The upper limit protects the cast to int16_t below: 65636 would otherwise turn into 100, and
	// the player would be asked about the wrong deposit.
	if(team_id <= 0 || gold < 0 || gold > INT16_MAX)
		return;
	if(MainRole *hero = the<Game>().getMainRole())
		hero->stand();
	askToAcceptInvitation({.inviter_name = inviter_name, .team_id = team_id, .gold = int16_t(gold)});
}

// Handles just one case, a missing deposit when creating a team or accepting an invitation, and
// offers a recharge instead. The commands compared are those of the server's replies, not of the
// requests. For everything else false leads to the common message.
bool Team3v3Controller::handleRefusal(int command, int refusal)
{
	constexpr int NO_DEPOSIT = 104;
	const bool wantsToJoin =
		command == TeamRoomCreated::command.number || command == TeamInvitationAccepted::command.number;
	if(!wantsToJoin || refusal != NO_DEPOSIT)
		return false;
	the<RechargeController>().showRechargeAlert(text("3v3.golden_match_recharge"));
	return true;
}

// ---------------------------------------------------------------- matching

void Team3v3Controller::setMatchingState(MatchingStateType::Value newState)
{
	// The state is stored first, since listeners read it through matching_state(). The event fires
	// even if the state is the same as before.
	matchingState = newState;
	the<Event>().Trigger(ON_3V3_MATCHING_STATE_CHANGED);
}

void Team3v3Controller::startRandomMatching()
{
	// Remembered for stopMatching(). `matchingState` changes only with the server's reply, so
	// until then it can't hold back a second tap.
	matchingType = Team3v3MatchingType::random;
	the<GameSocket>().sendUnlessRepeated(StartSoloFlagMatching{});
}

void Team3v3Controller::startTeamMatching()
{
	matchingType = Team3v3MatchingType::team;
	the<GameSocket>().sendUnlessRepeated(StartTeamFlagMatching{});
}

// Solo and team matching have separate stop messages, so `matchingType` must be right when this is
// called. The state returns to init when the server confirms.
void Team3v3Controller::stopMatching()
{
	if(matchingType == Team3v3MatchingType::team)
		send(StopTeamFlagMatching{});
	else
		send(StopSoloFlagMatching{});
}

void Team3v3Controller::subscribeToMatching()
{
	auto &socket = the<GameSocket>();
	// Shared by both kinds of matching. Outside the town the matching is cancelled at once; the
	// caller must have set `matchingType` by then, or the wrong stop message would be sent.
	const auto waitForOpponents = [this] {
		if(!the<Game>().isTown()) // The player has been called to another scene.
			return stopMatching();
		matchingState = MatchingStateType::waiting;
		Team3v3MatchingUI::showDlg();
	};
	socket.on<SoloFlagMatchingStarted>([waitForOpponents](const SoloFlagMatchingStarted &reply) {
		if(reportResult(reply))
			waitForOpponents();
	});
	socket.on<TeamFlagMatchingStarted>([this, waitForOpponents](const TeamFlagMatchingStarted &reply) {
		// The team may be gone by the time the reply arrives, and then there is nothing to wait
		// for.
		if(!reportResult(reply) || !getTeamInfo())
			return;
		matchingType = Team3v3MatchingType::team; // not set yet if another member, the leader, started the matching
		waitForOpponents();
	});

	socket.on<SoloFlagMatchingStopped>(
		[this](const SoloFlagMatchingStopped &) { setMatchingState(MatchingStateType::init); });
	socket.on<TeamFlagMatchingStopped>(
		[this](const TeamFlagMatchingStopped &) { setMatchingState(MatchingStateType::init); });

	// Also reaches players who matched alone, who get their team here. storeTeam() raises no room
	// events, so the move from room to fight isn't taken for leaving the team. Old statistics are
	// cleared before the new battle.
	socket.on<FlagBattleMatched>([this](const FlagBattleMatched &newMatch) {
		match = newMatch;
		ownStatistics = {};
		storeTeam(newMatch.self_team_info);
		inRoom = false;
		inFight = true;
		setMatchingState(MatchingStateType::playing);
	});
}

// ---------------------------------------------------------------- the fight

void Team3v3Controller::subscribeToFight()
{
	auto &socket = the<GameSocket>();
	socket.on<FlagBattleTargets>([](const FlagBattleTargets &guardedObjects) {
		if(FlagFight *fight = currentFight())
			fight->updateGuardedObjects(guardedObjects);
	});
	// Sent for each of the six players.
	socket.on<FlagBattleFighterScore>([this](const FlagBattleFighterScore &statistics) {
		if(statistics.player_id != the<RoleController>().getRoleID())
			return;
		ownStatistics = statistics;
		the<Event>().Trigger(ON_3V3_STATISTICS_CHANGED);
	});
	// The state is reset even if no FlagFight is running; then no result is shown. The callback
	// holds its own copy of the result, so it doesn't depend on the message still existing.
	socket.on<FlagBattleResult>([this](const FlagBattleResult &result) {
		inFight = false;
		resetMatchingStateSilently();
		if(FlagFight *fight = currentFight())
			fight->finish([result] { Team3v3ResultUI::showDlg(result); });
	});
}

// FlagFight::giveUp() calls this just before it leaves the scene. `inFight` isn't touched here;
// the next scene change updates it.
void Team3v3Controller::onFightLeft()
{
	the<ChatController>().clear_broadcast_msg();
	forgetTeam();
}

Team3v3Controller &team3v3Controller()
{
	return the<Team3v3Controller>();
}
