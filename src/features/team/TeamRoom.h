#pragma once
#include "core/Enums.h"
#include "engine/Signal.h"
#include "features/team/Invitations.h"

struct TeamKind;

// An event in a room. For memberJoined, memberLeft and memberReady, `slot` is the slot of the member.
struct RoomEvent {
	enum What {
		created, // The player has created a room.
		entered, // The player has joined a room.
		left, // The player is no longer in a room, for whatever reason.
		memberJoined,
		memberLeft,
		memberReady, // A member is ready or, if `value` is 0, no longer ready.
		selfReady, // The player is ready or not, as `value` says.
		memberRemoved, // The player has removed a member.
		barrierChanged, // The team's barrier is now `value`.
		invitationsSent, // by the player
		fightBegins, // The server will let the team in.
	} what;
	int slot = 0, value = 0;
};

// A room in which a team gathers before its fight at a barrier, which is a level of the team's game mode. Base of the
// controllers of all kinds of teams. A controller says what its team fights for and how its screens open; TeamKind.cpp
// lists the other differences.
//
//	class MultiCopyController : public TeamRoom {
//		MultiCopyController() : TeamRoom(TeamSysType::team_dungeon) {}
//
// Screens show the team and listen to `roomEvents`.
class TeamRoom {
public:
	using Team = DATA_TEAM_INFO_DETAIL; // An empty slot holds a member without an id.
	explicit TeamRoom(TeamSysType::Value type);
	virtual ~TeamRoom() = default;

	void createRoom(int barrierId, bool forGold = false, std::optional<uint8_t> rewardMultiplier = {});
	void joinRoom(int teamId);
	void leaveTeam(); // dissolves the team if the player leads it
	// Must be called before the player joins another team. He is still in the old one after a defeat, or if the server
	// has refused to let him leave.
	void leaveOldTeam();
	void setReady(bool ready);
	void kickPlayer(ObjId playerId);
	void startFight();
	void requestInvitablePlayers(int barrierId);
	void inviteFriends(int barrierId, const std::vector<ObjId> &playerIds);
	void inviteAll(int barrierId);
	void acceptInvitation(int teamId, int barrierId);
	// Calls `onReady` at once if no files of the fight are missing.
	void downloadFightThenCall(int barrierId, std::function<void()> onReady);

	const Team *getTeamInfo() const { return team ? &*team : nullptr; }
	const DATA_TEAM_MEMBER *getMember(int slot) const; // slots count from 1; null for an empty one
	int countSlots() const { return team ? team->team_members.size() : 0; }
	bool isLeader() const;
	bool getIsInRoom() const { return inRoom; } // false during the team's fight
	const InvitableTeammates &getInvitablePlayers() const { return invitablePlayers; }
	int getInviteAllCounter() const { return inviteAllCount; } // how often everybody was invited to this room
	// The pending invitation: the last one, until the player answers it or it expires.
	const std::optional<TeamInvitation> &lastInvitation() const { return invitations.getPendingInvitation(); }
	void onClickMainUiInvitation(); // asks whether the player accepts the pending invitation

	Signal<const RoomEvent &> roomEvents;

protected:
	void subscribeToMessages(); // to be called in the controller's `start`
	// Stores the team, so that the player is in its room. If a fight has begun meanwhile, leaves the team again and
	// returns false.
	bool tryEnterRoom(const Team &teamInfo);
	void enterRoomAndNotify(const Team &teamInfo, RoomEvent::What event);
	void storeTeam(const Team &teamInfo); // stores the team without any `roomEvents`
	void forgetTeam();
	void leaveWithoutWaitingForReply(); // if the server refuses, the team is restored
	void triggerRoomEvent(RoomEvent::What what, int slot = 0, int value = 0) { roomEvents({what, slot, value}); }

	virtual int getFirstSceneId(int barrierId) const = 0;
	virtual std::string getBarrierName(int barrierId) const = 0;
	virtual std::string getInvitationText(const TeamInvitation &invitation) const;
	virtual void askToAcceptInvitation(const TeamInvitation &invitation);
	virtual void openRoomScreen() = 0; // called when the player has joined by an invitation
	// Called if the server refuses to let the player leave the room, for example because the room no longer exists.
	// Otherwise the screens would keep showing the room, since they wait for RoomEvent::left.
	virtual void closeRoomScreens() = 0;
	virtual void onFightBegins() {}
	// Returns true if the controller has handled the refusal itself. Otherwise the common message is shown.
	virtual bool handleRefusal(int /*command*/, int /*refusal*/) { return false; }

	const TeamSysType::Value type; // the number of this kind of team in messages
	bool inRoom = false;

private:
	template <class M, class Call> void subscribeToRoomMessage(Call callback); // only messages for this kind of team
	template <class M> bool checkReply(const M &reply);
	void subscribeToJoining();
	void subscribeToLeaving();
	void subscribeToInvitations();
	void onTeamChanged(const OwnTeamRoomChanged &change);
	void onMemberJoined(const DATA_TEAM_MEMBER &newMember);
	void onInvited(const TeamInvitation &invitation);
	int findSlot(ObjId playerId) const; // 0 for none

	const TeamKind &kind; // what distinguishes this kind of team from the others
	std::optional<Team> team;
	std::optional<Team> teamBeforeLeaving; // the team of leaveWithoutWaitingForReply(), in case the server refuses
	InvitableTeammates invitablePlayers;
	int inviteAllCount = 0;
	Invitations invitations;
};
