#pragma once
#include "core/Enums.h"
#include "engine/Signal.h"
#include "features/team/Invitations.h"

struct TeamKind;

// An event in a room. For joined, quit and ready, `slot` is the slot of the member.
struct RoomEvent {
	enum What {
		created, // The player has created a room.
		entered, // The player has joined a room.
		left, // The player is no longer in a room, for whatever reason.
		joined, // A member has joined.
		quit, // A member has left.
		ready, // A member is ready or, if `value` is 0, no longer ready.
		selfReady, // The player is ready or not, as `value` says.
		sentAway, // The player has removed a member.
		barrierChanged, // The team's barrier is now `value`.
		called, // The player's invitations have been sent.
		begins, // The fight begins: the server will let the team in.
	} what;
	int slot = 0, value = 0;
};

// A room in which a team gathers before its fight. Base of the controllers of all kinds of teams. A controller says
// what its team fights for and how its screens open; TeamKind.cpp lists the other differences.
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
	const std::optional<TeamInvitation> &lastInvitation() const { return invitations.getPendingInvitation(); }
	void onClickMainUiInvitation(); // asks whether the player accepts the waiting invitation

	Signal<const RoomEvent &> roomEvents;

protected:
	void subscribeToMessages(); // to be called in the controller's `start`
	// Stores the team. Returns false if the hero has left town and can't enter the room.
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
	virtual void closeRoomScreens() = 0; // closes the room's screens if the server refuses to let the player leave
	virtual void onFightBegins() {}
	// Returns true if the controller has handled the refusal itself. Otherwise the common message is shown.
	virtual bool handleRefusal(int /*command*/, int /*refusal*/) { return false; }

	const TeamSysType::Value type;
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

	const TeamKind &kind;
	std::optional<Team> team;
	std::optional<Team> teamBeforeLeaving; // the team of leaveWithoutWaitingForReply(), in case the server refuses
	InvitableTeammates invitablePlayers;
	int inviteAllCount = 0;
	Invitations invitations;
};
