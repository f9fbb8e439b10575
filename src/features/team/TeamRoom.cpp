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

TeamRoom::TeamRoom(TeamSysType::Value type) : type(type), kind(teamKind(type)) {}

// ---------------------------------------------------------------- requests

void TeamRoom::whenFightIsHere(int barrier, std::function<void()> then)
{
	the<UpdateController>().check_res_by_scene(sceneOf(barrier), std::move(then));
}

void TeamRoom::createRoom(int barrier, bool forGold, std::optional<uint8_t> rewards)
{
	whenFightIsHere(barrier, [=, this] {
		the<GameSocket>().sendIfNonePending(CCMD24004{uint8_t(type), barrier, forGold, rewards});
	});
}
void TeamRoom::joinRoom(int id)
{
	the<GameSocket>().sendIfNonePending(CCMD24006{uint8_t(type), id});
}
void TeamRoom::leaveTeam()
{
	if(isLeader())
		send(CCMD24009{uint8_t(type)});
	else
		send(CCMD24008{uint8_t(type)});
}
void TeamRoom::setReady(bool ready)
{
	send(CCMD24010{uint8_t(type), ready});
}
void TeamRoom::kickPlayer(ObjId player)
{
	the<GameSocket>().sendOnce(CCMD24011{uint8_t(type), player});
}
void TeamRoom::startFight()
{
	the<GameSocket>().sendOnce(CCMD24015{uint8_t(type)});
}
void TeamRoom::queryInvitable(int barrier)
{
	send(CCMD24021{uint8_t(type), barrier});
}
void TeamRoom::inviteFriends(int barrier, const std::vector<ObjId> &players)
{
	the<GameSocket>().sendOnce(CCMD24022{uint8_t(type), InviteType::friends, barrier, players});
}
void TeamRoom::inviteAll(int barrier)
{
	the<GameSocket>().sendOnce(CCMD24022{uint8_t(type), InviteType::all, barrier, {}});
}
void TeamRoom::acceptInvitation(int id, int barrier)
{
	whenFightIsHere(barrier, [=, type = type] { send(CCMD24024{uint8_t(type), id}); });
}

// ---------------------------------------------------------------- the team

int TeamRoom::slotOf(ObjId player) const
{
	for(int slot = 1; slot <= slots(); slot++)
		if(const auto *it = member(slot); it && it->player_id == player)
			return slot;
	return 0;
}

const DATA_TEAM_MEMBER *TeamRoom::member(int slot) const
{
	const bool taken = slot >= 1 && slot <= slots() && team->team_members[slot - 1].player_id;
	return taken ? &team->team_members[slot - 1] : nullptr;
}

bool TeamRoom::isLeader() const
{
	return team && team->leader_id == the<RoleController>().getRoleID();
}

void TeamRoom::take(const Team &told)
{
	team = told;
	left.reset();
	auto &members = team->team_members;
	if(kind.closesRanks)
		std::erase_if(members, [](auto &it) { return !it.player_id; });
	members.resize(std::max<size_t>(members.size(), kind.places));
}

// If the player was called into a fight after asking for the room, leave it at once: its screen would cover the fight.
bool TeamRoom::getIn(const Team &told)
{
	take(told);
	inRoom = the<Game>().isTown();
	if(!inRoom)
		leaveAtOnce();
	else if(MainRole *hero = the<Game>().getMainRole())
		hero->stand(); // If the hero walked on to an NPC, the NPC's dialog would close the room.
	return inRoom;
}

void TeamRoom::enter(const Team &told, RoomNews::What how)
{
	if(getIn(told))
		tellRoom(how);
}

void TeamRoom::forget()
{
	team.reset();
	left.reset();
	inRoom = false;
}

void TeamRoom::leaveAtOnce()
{
	leaveTeam();
	left = std::exchange(team, {});
	inRoom = false;
}

// Changes of an unknown member are reported for slot 1.
void TeamRoom::changed(const SCMD24003 &change)
{
	enum : uint8_t { JOINED = 1, READY, LEFT, BARRIER };
	if(change.flag == BARRIER && kind.choosesBarrier)
		return tellRoom(RoomNews::barrierChanged, 0, change.barrier_id.value_or(0));
	const bool known = change.flag >= JOINED && change.flag <= LEFT;
	if(!team || (!known && !kind.anyChangeIsLeaving))
		return;
	if(change.flag == JOINED)
		return memberJoined(change.member.value_or(DATA_TEAM_MEMBER()));
	const int slot = slotOf(change.member_id.value_or(ObjId()));
	if(change.flag == READY) {
		const uint8_t ready = change.ready_state.value_or(0);
		if(slot)
			team->team_members[slot - 1].ready = ready;
		return tellRoom(RoomNews::ready, std::max(slot, 1), ready);
	}
	if(slot)
		team->team_members[slot - 1] = {};
	tellRoom(RoomNews::quit, std::max(slot, 1));
}

void TeamRoom::memberJoined(const DATA_TEAM_MEMBER &who)
{
	int slot = 1;
	if(!slotOf(who.player_id)) {
		const auto free = std::ranges::find(team->team_members, ObjId(), &DATA_TEAM_MEMBER::player_id);
		if(free != team->team_members.end()) {
			*free = who;
			slot = free - team->team_members.begin() + 1;
		}
	}
	tellRoom(RoomNews::joined, slot);
}

// ---------------------------------------------------------------- messages of the server

template <class M, class Call> void TeamRoom::hear(Call call)
{
	the<GameSocket>().on<M>([this, call = std::move(call)](const M &message) {
		if(message.sys_type == type)
			call(message);
	});
}

template <class M> bool TeamRoom::succeeded(const M &reply)
{
	return (reply.ret == 0 || !seesTo(M::command.number, reply.ret)) && reportResult(reply);
}

void TeamRoom::listen()
{
	the<Functions>().registerCallbacks(kind.offer, {.isOpen = [this] { return lastInvitation().has_value(); },
													.openScreen = [this] { onClickMainUiInvitation(); }});
	hear<SCMD24003>([this](auto &change) { changed(change); });
	hearWhoGetsIn();
	hearWhoGoes();
	hearInvitations();
	hear<SCMD24010>([this](auto &reply) {
		if(succeeded(reply))
			tellRoom(RoomNews::selfReady, 0, reply.ready_state);
	});
	hear<SCMD24015>([this](auto &reply) {
		if(!succeeded(reply))
			return;
		inRoom = false;
		fightBegins();
		tellRoom(RoomNews::begins);
	});
	hear<SCMD24025>([this](auto &told) { take(told.team_info); });
	hear<SCMD24026>([this](auto &told) {
		if(told.team_info)
			take(*told.team_info);
	});
}

void TeamRoom::hearWhoGetsIn()
{
	hear<SCMD24004>([this](auto &reply) {
		if(!succeeded(reply))
			return;
		calls = 0;
		enter(reply.team_info.value_or(Team()), RoomNews::created);
	});
	hear<SCMD24006>([this](auto &reply) {
		if(!succeeded(reply))
			return;
		calls = 0;
		enter(reply.team_info.value_or(Team()), RoomNews::entered);
	});
	hear<SCMD24007>([this](auto &reply) {
		if(succeeded(reply))
			enter(reply.team_info.value_or(Team()), RoomNews::entered);
	});
	hear<SCMD24024>([this](auto &reply) {
		if(succeeded(reply) && getIn(reply.team_info.value_or(Team())))
			showRoom();
	});
}

void TeamRoom::hearWhoGoes()
{
	const auto out = [this] {
		forget();
		tellRoom(RoomNews::left);
	};
	const auto wasOut = [this](int refusal) {
		if(refusal == 0 || team)
			return false;
		team = std::exchange(left, {}); // `left` is empty if only a repeated request was refused.
		return true;
	};
	hear<SCMD24008>([=, this](auto &reply) {
		if(!wasOut(reply.ret))
			succeeded(reply) ? out() : closeRoom();
	});
	hear<SCMD24009>([=, this](auto &reply) {
		if(wasOut(reply.ret))
			return;
		if(succeeded(reply))
			out();
		else if(kind.closesOnceOut)
			closeRoom();
	});
	hear<SCMD24011>([this](auto &reply) {
		if(succeeded(reply))
			tellRoom(RoomNews::sentAway);
	});
	hear<SCMD24012>([out](auto &) {
		out();
		showFailMsg(text("multiCopy.been_kicked"));
	});
}

// ---------------------------------------------------------------- invitations

void TeamRoom::hearInvitations()
{
	hear<SCMD24021>([this](auto &reply) { others = reply; });
	hear<SCMD24022>([this](auto &reply) {
		if(reply.ret != 0)
			return showMsg(text("team_mgmt.invite_fail_" + std::to_string(reply.ret)));
		const bool all = reply.invite_type == InviteType::all;
		calls += all;
		tellRoom(RoomNews::called);
		showMsg(text(all ? "team_mgmt.invite_all_success" : "team_mgmt.invite_friends_success"));
	});
	hear<SCMD24023>([this](auto &invitation) { invited(invitation); });
}

void TeamRoom::invited(const SCMD24023 &invitation)
{
	if(!the<Game>().isTown() || (team && !kind.invitedInTeam) || !invitations.take(invitation.inviter_id))
		return;
	if(kind.asksAtOnce && invitation.invite_type == InviteType::friends)
		return ask(invitation);
	const auto offerChanged = [this] { the<Event>().Trigger(kind.offerChanged); };
	invitations.wait(invitation, offerChanged);
	offerChanged();
}

std::string TeamRoom::question(const SCMD24023 &invitation) const
{
	const bool friendly = invitation.invite_type == InviteType::friends;
	return text(friendly ? "multiCopy.invitation_notification_1" : "multiCopy.invitation_notification_2",
				invitation.inviter_name, nameOf(invitation.barrier_id));
}

void TeamRoom::ask(const SCMD24023 &invitation)
{
	showAlert(AlertOKCancel{.content = question(invitation),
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
	ask(*invitation);
	invitations.clear();
	the<Event>().Trigger(kind.offerChanged);
}
