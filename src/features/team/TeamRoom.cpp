/*
 * Keeps the player's team of one kind in step with the server. Methods called by the screens
 * mostly just send requests; the replies and notices registered in subscribeToMessages() change
 * the stored team and then fire room events, which the screens follow. Leaving can be the
 * exception: the team may be dropped before the reply and is kept aside in case the server
 * refuses. `team` says whether there is a team, while `inRoom` says whether the player is still in
 * its room, which ends when the fight begins.
 */
#include "features/team/TeamRoom.h"
#include "app/update/UpdateController.h"
#include "core/MultiLang.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/role/RoleController.h"
#include "features/team/TeamKind.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include <utility>

TeamRoom::TeamRoom(TeamSysType::Value type) : type(type), kind(getTeamKind(type)) {}

// ---------------------------------------------------------------- requests

void TeamRoom::downloadFightThenCall(int barrierId, std::function<void()> onReady)
{
	the<UpdateController>().check_res_by_scene(getFirstSceneId(barrierId), std::move(onReady));
}

void TeamRoom::createRoom(int barrierId, bool forGold, std::optional<uint8_t> rewardMultiplier)
{
	// The request goes out from the callback, possibly after this method has returned, so the
	// arguments are captured by value.
	downloadFightThenCall(barrierId, [=, this] {
		the<GameSocket>().sendUnlessReplyPending(CreateTeamRoom{uint8_t(type), barrierId, forGold, rewardMultiplier});
	});
}

void TeamRoom::joinRoom(int id)
{
	the<GameSocket>().sendUnlessReplyPending(JoinTeamRoom{uint8_t(type), id});
}

void TeamRoom::leaveTeam()
{
	// isLeader() reads the stored team, so call this before the team is forgotten. Otherwise a
	// leader would send the request of an ordinary member.
	if(isLeader())
		send(DisbandTeamRoom{uint8_t(type)});
	else
		send(LeaveTeamRoom{uint8_t(type)});
}

// Forgets the team without waiting for the reply. Otherwise a second tap would send another request to leave, which
// would affect the next team.
void TeamRoom::leaveOldTeam()
{
	if(team)
		leaveWithoutWaitingForReply();
}

void TeamRoom::setReady(bool ready)
{
	// Nothing is stored here. The screen changes when the reply fires selfReady.
	send(SetTeamReadyState{uint8_t(type), ready});
}

void TeamRoom::kickPlayer(ObjId playerId)
{
	the<GameSocket>().sendUnlessRepeated(KickTeamMember{uint8_t(type), playerId});
}

void TeamRoom::startFight()
{
	the<GameSocket>().sendUnlessRepeated(StartTeamFight{uint8_t(type)});
}

void TeamRoom::requestInvitablePlayers(int barrierId)
{
	send(RequestInvitableTeammates{uint8_t(type), barrierId});
}

void TeamRoom::inviteFriends(int barrierId, const std::vector<ObjId> &playerIds)
{
	the<GameSocket>().sendUnlessRepeated(InviteTeammates{uint8_t(type), InviteType::friends, barrierId, playerIds});
}

void TeamRoom::inviteAll(int barrierId)
{
	the<GameSocket>().sendUnlessRepeated(InviteTeammates{uint8_t(type), InviteType::all, barrierId, {}});
}

void TeamRoom::acceptInvitation(int id, int barrierId)
{
	// The fight's files come first here too, so that the player does not join a team whose fight
	// cannot be loaded yet.
	downloadFightThenCall(barrierId, [=, type = type] { send(AcceptTeamInvitation{uint8_t(type), id}); });
}

// ---------------------------------------------------------------- the team

int TeamRoom::findSlot(ObjId playerId) const
{
	for(int slot = 1; slot <= countSlots(); slot++) {
		const auto *member = getMember(slot);
		if(member && member->player_id == playerId)
			return slot;
	}
	// Slots count from 1, so 0 means not found. Empty slots never match, not even for an empty id.
	return 0;
}

const DATA_TEAM_MEMBER *TeamRoom::getMember(int slot) const
{
	if(slot < 1 || slot > countSlots())
		return nullptr;
	// Slot 1 is element 0. An empty id marks a free slot, which callers see as null.
	const auto &member = team->team_members[slot - 1];
	return member.player_id ? &member : nullptr;
}

bool TeamRoom::isLeader() const
{
	return team && team->leader_id == the<RoleController>().getRoleID();
}

void TeamRoom::storeTeam(const Team &teamInfo)
{
	team = teamInfo;
	// A new team replaces the one kept aside, so a late refusal cannot bring the older team back.
	teamBeforeLeaving.reset();

	auto &members = team->team_members;
	// With three slots, a team of A, empty, B becomes A, B and is then filled up to A, B, empty.
	if(kind.closesGaps)
		std::erase_if(members, [](auto &member) { return !member.player_id; });
	// Taking the larger number means that members are never cut off, even if the server sends more
	// than expected.
	members.resize(std::max<size_t>(members.size(), kind.slotCount));
}

// If a fight has begun since the player asked to enter the room, leaves the room at once, because its screen would
// cover the fight.
bool TeamRoom::tryEnterRoom(const Team &teamInfo)
{
	// Stored even if the room is left at once, because leaving needs to know who the leader is.
	storeTeam(teamInfo);
	inRoom = the<Game>().isTown();
	if(!inRoom)
		leaveWithoutWaitingForReply();
	else if(MainRole *hero = the<Game>().getMainRole())
		hero->stand(); // If the hero walked on to an NPC, the NPC's dialog would close the room.
	return inRoom;
}

void TeamRoom::enterRoomAndNotify(const Team &teamInfo, RoomEvent::What event)
{
	if(tryEnterRoom(teamInfo))
		triggerRoomEvent(event);
}

void TeamRoom::forgetTeam()
{
	team.reset();
	teamBeforeLeaving.reset();
	inRoom = false;
}

void TeamRoom::leaveWithoutWaitingForReply()
{
	// The request has to be sent before the exchange empties `team`, which decides between
	// disbanding and leaving.
	leaveTeam();
	teamBeforeLeaving = std::exchange(team, {});
	inRoom = false;
}

// If the stored team doesn't contain the member, the event names slot 1.
void TeamRoom::onTeamChanged(const OwnTeamRoomChanged &change)
{
	enum : uint8_t { JOINED = 1, READY, LEFT, BARRIER };
	// Handled before the check for a team, since this change only passes a number on and touches
	// no member.
	if(change.flag == BARRIER && kind.choosesBarrier)
		return triggerRoomEvent(RoomEvent::barrierChanged, 0, change.barrier_id.value_or(0));
	const bool isKnownChange = change.flag >= JOINED && change.flag <= LEFT;
	// Flag 7, for example, is ignored if the kind says so; otherwise it runs on to the code for a
	// member who left.
	if(!team || (!isKnownChange && !kind.unknownChangeIsLeaving))
		return;
	if(change.flag == JOINED)
		return onMemberJoined(change.member.value_or(DATA_TEAM_MEMBER()));

	// Look up the slot before the member is erased, because the event has to name it.
	const int slot = findSlot(change.member_id.value_or(ObjId()));
	if(change.flag == READY) {
		const uint8_t ready = change.ready_state.value_or(0);
		if(slot)
			team->team_members[slot - 1].ready = ready;
		return triggerRoomEvent(RoomEvent::memberReady, std::max(slot, 1), ready);
	}

	// The entry is emptied instead of erased, so the members behind it keep their slots.
	if(slot)
		team->team_members[slot - 1] = {};
	triggerRoomEvent(RoomEvent::memberLeft, std::max(slot, 1));
}

void TeamRoom::onMemberJoined(const DATA_TEAM_MEMBER &newMember)
{
	int slot = 1;
	// A repeated notice about a known member does not take a second slot. In that case, and when
	// no slot is free, the event names slot 1.
	if(!findSlot(newMember.player_id)) {
		auto &members = team->team_members;
		// Finds the first free slot: for A, empty, B the new member gets slot 2.
		const auto freeSlot = std::ranges::find(members, ObjId(), &DATA_TEAM_MEMBER::player_id);
		if(freeSlot != members.end()) {
			*freeSlot = newMember;
			slot = freeSlot - members.begin() + 1;
		}
	}
	triggerRoomEvent(RoomEvent::memberJoined, slot);
}

// ---------------------------------------------------------------- messages of the server

template <class M, class Call> void TeamRoom::subscribeToRoomMessage(Call callback)
{
	the<GameSocket>().on<M>([this, callback = std::move(callback)](const M &message) {
		// Rooms of different kinds receive the same message types, so each one reacts just to its
		// own kind.
		if(message.sys_type == type)
			callback(message);
	});
}

// Returns whether the request succeeded. Otherwise the player has been told why not.
template <class M> bool TeamRoom::checkReply(const M &reply)
{
	// A refusal that has its own handling ends here; other results go on to the general report.
	if(reply.ret != 0 && handleRefusal(M::command.number, reply.ret))
		return false;
	return reportResult(reply);
}

void TeamRoom::subscribeToMessages()
{
	// The town icon asks whether an invitation exists, so the invitation has to be stored or
	// removed before the event that updates the icon.
	the<Functions>().registerCallbacks(kind.invitationIcon, {.isOpen = [this] { return lastInvitation().has_value(); },
															 .openScreen = [this] { onClickMainUiInvitation(); }});
	subscribeToRoomMessage<OwnTeamRoomChanged>([this](auto &change) { onTeamChanged(change); });
	subscribeToJoining();
	subscribeToLeaving();
	subscribeToInvitations();

	subscribeToRoomMessage<TeamReadyStateSet>([this](auto &reply) {
		if(checkReply(reply))
			triggerRoomEvent(RoomEvent::selfReady, 0, reply.ready_state);
	});
	subscribeToRoomMessage<TeamFightStarted>([this](auto &reply) {
		if(!checkReply(reply))
			return;
		// Cleared before the callbacks, so that they no longer find the player in the room.
		inRoom = false;
		onFightBegins();
		triggerRoomEvent(RoomEvent::fightBegins);
	});

	subscribeToRoomMessage<TeamDungeonRoomState>([this](auto &message) { storeTeam(message.team_info); });
	subscribeToRoomMessage<AbyssRoomState>([this](auto &message) {
		// Without a team in the message, the stored one stays as it is.
		if(message.team_info)
			storeTeam(*message.team_info);
	});
}

void TeamRoom::subscribeToJoining()
{
	subscribeToRoomMessage<TeamRoomCreated>([this](auto &reply) {
		if(!checkReply(reply))
			return;
		// The count belongs to a room, so it starts again before listeners hear about the new one.
		inviteAllCount = 0;
		enterRoomAndNotify(reply.team_info.value_or(Team()), RoomEvent::created);
	});
	subscribeToRoomMessage<TeamRoomJoined>([this](auto &reply) {
		if(!checkReply(reply))
			return;
		inviteAllCount = 0;
		enterRoomAndNotify(reply.team_info.value_or(Team()), RoomEvent::entered);
	});

	subscribeToRoomMessage<AssignedTeamRoomJoined>([this](auto &reply) {
		if(checkReply(reply))
			enterRoomAndNotify(reply.team_info.value_or(Team()), RoomEvent::entered);
	});
	subscribeToRoomMessage<TeamInvitationAccepted>([this](auto &reply) {
		// The player accepts in an alert, not on a room screen, so the screen is opened here
		// instead of firing an event.
		if(checkReply(reply) && tryEnterRoom(reply.team_info.value_or(Team())))
			openRoomScreen();
	});
}

void TeamRoom::subscribeToLeaving()
{
	// Forgets the team first, so that listeners of the event already find the room empty. Both
	// this and the next function are copied into the handlers below, which outlive this method.
	const auto onLeft = [this] {
		forgetTeam();
		triggerRoomEvent(RoomEvent::left);
	};
	// If the server refuses to let the player leave, but leaveWithoutWaitingForReply() has already forgotten the team,
	// restores the team and returns true.
	const auto restoreForgottenTeam = [this](int refusal) {
		// If a team is stored, either nothing was dropped early or the player has joined another
		// one, which must not be overwritten.
		if(refusal == 0 || team)
			return false;
		// `teamBeforeLeaving` is empty if the first request succeeded and only a repeated one was refused.
		team = std::exchange(teamBeforeLeaving, {});
		return true;
	};

	subscribeToRoomMessage<TeamRoomLeft>([=, this](auto &reply) {
		// A restored team stays in the background: `inRoom` remains false, no event is fired and
		// no message is shown.
		if(restoreForgottenTeam(reply.ret))
			return;
		// After a success, this also runs when the team was dropped early, which clears the copy
		// kept aside.
		if(checkReply(reply))
			onLeft();
		else
			closeRoomScreens();
	});
	subscribeToRoomMessage<TeamRoomDisbanded>([=, this](auto &reply) {
		if(restoreForgottenTeam(reply.ret))
			return;
		if(checkReply(reply))
			onLeft();
		else if(kind.closesIfDissolvingFails)
			closeRoomScreens();
	});

	subscribeToRoomMessage<TeamMemberKicked>([this](auto &reply) {
		// The event names no slot, so RoomScreen drops its selection whichever member it was.
		if(checkReply(reply))
			triggerRoomEvent(RoomEvent::memberRemoved);
	});
	subscribeToRoomMessage<RemovedFromTeamRoom>([onLeft](auto &) {
		onLeft();
		showFailMsg(text("multiCopy.been_kicked"));
	});
}

// ---------------------------------------------------------------- invitations

void TeamRoom::subscribeToInvitations()
{
	subscribeToRoomMessage<InvitableTeammates>([this](auto &reply) { invitablePlayers = reply; });
	subscribeToRoomMessage<TeammatesInvited>([this](auto &reply) {
		// The code is part of the text's key: result 3 looks up team_mgmt.invite_fail_3.
		if(reply.ret != 0)
			return showMsg(text("team_mgmt.invite_fail_" + std::to_string(reply.ret)));
		const bool wasEverybodyInvited = reply.invite_type == InviteType::all;
		// Counted before the event, so that listeners already see the new number.
		if(wasEverybodyInvited)
			inviteAllCount++;
		triggerRoomEvent(RoomEvent::invitationsSent);
		showMsg(text(wasEverybodyInvited ? "team_mgmt.invite_all_success" : "team_mgmt.invite_friends_success"));
	});
	subscribeToRoomMessage<TeamInvitation>([this](auto &invitation) { onInvited(invitation); });
}

void TeamRoom::onInvited(const TeamInvitation &invitation)
{
	const bool canBeInvited = the<Game>().isTown() && (!team || kind.canInviteTeamMembers);
	// Registering comes last because it starts the inviter's waiting time. An invitation ignored
	// during a fight thus does not block the next one in town.
	if(!canBeInvited || !invitations.tryRegisterInvitationFrom(invitation.inviter_id))
		return;

	const bool isFromFriend = invitation.invite_type == InviteType::friends;
	if(isFromFriend && kind.asksAtOnceForFriends)
		return askToAcceptInvitation(invitation);
	// Used twice: now, to show the icon, and on expiry, when the invitation has already been
	// removed, to hide it.
	const auto updateTownIcon = [this] { the<Event>().Trigger(kind.invitationEvent); };
	invitations.storePendingInvitation(invitation, updateTownIcon);
	updateTownIcon();
}

std::string TeamRoom::getInvitationText(const TeamInvitation &invitation) const
{
	const bool isFromFriend = invitation.invite_type == InviteType::friends;
	return text(isFromFriend ? "multiCopy.invitation_notification_1" : "multiCopy.invitation_notification_2",
				invitation.inviter_name, getBarrierName(invitation.barrier_id));
}

void TeamRoom::askToAcceptInvitation(const TeamInvitation &invitation)
{
	// The alert keeps copies of the two ids, because the pending invitation is removed while the
	// alert is still open.
	showAlert(AlertOKCancel{.content = getInvitationText(invitation),
							.okContent = text("team_mgmt.accept"),
							.cancelContent = text("team_mgmt.refuse"),
							.okCallback = [this, id = invitation.team_id, barrier = invitation.barrier_id] {
								acceptInvitation(id, barrier);
							}});
}

void TeamRoom::onClickMainUiInvitation()
{
	const auto invitation = lastInvitation();
	if(!invitation)
		return;
	if(MainRole *hero = the<Game>().getMainRole())
		hero->stand();
	askToAcceptInvitation(*invitation);
	// Removed whatever the player answers, so refusing also clears the icon. The event has to
	// follow the removal.
	invitations.removePendingInvitation();
	the<Event>().Trigger(kind.invitationEvent);
}
