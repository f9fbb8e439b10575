#pragma once
#include "core/Enums.h"
#include "engine/Signal.h"
#include "features/team/Invitations.h"

struct TeamKind;

// An event in a room. For joined, quit and ready, `slot` is the slot of the member.
struct RoomNews {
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
// Screens show the team and listen to `news`.
class TeamRoom {
public:
	using Team = DATA_TEAM_INFO_DETAIL; // An empty slot holds a member without an id.
	explicit TeamRoom(TeamSysType::Value type);
	virtual ~TeamRoom() = default;

	void createRoom(int barrier, bool forGold = false, std::optional<uint8_t> rewards = {});
	void joinRoom(int team);
	void leaveTeam(); // dissolves the team if the player leads it
	void setReady(bool ready);
	void kickPlayer(ObjId player);
	void startFight();
	void queryInvitable(int barrier);
	void inviteFriends(int barrier, const std::vector<ObjId> &players);
	void inviteAll(int barrier);
	void acceptInvitation(int team, int barrier);
	// Calls `then` at once if no files of the fight are missing.
	void whenFightIsHere(int barrier, std::function<void()> then);

	const Team *getTeamInfo() const { return team ? &*team : nullptr; } // null without a team
	const DATA_TEAM_MEMBER *member(int slot) const; // slots count from 1; null for an empty one
	int slots() const { return team ? team->team_members.size() : 0; }
	bool isLeader() const;
	bool getIsInRoom() const { return inRoom; } // false during the team's fight
	const SCMD24021 &invitable() const { return others; }
	int getInviteAllCounter() const { return calls; } // how often everybody was invited to this room
	const std::optional<SCMD24023> &lastInvitation() const { return invitations.waiting(); }
	void onClickMainUiInvitation(); // asks whether the player accepts the waiting invitation

	Signal<const RoomNews &> news;

protected:
	void listen(); // to be called in the controller's `start`
	bool getIn(const Team &told); // stores the team; false if the hero has left town and can't enter the room
	void enter(const Team &told, RoomNews::What how);
	void take(const Team &told); // stores the team without any `news`
	void forget();
	void leaveAtOnce(); // doesn't wait for the reply; a refusal restores the team
	void tellRoom(RoomNews::What what, int slot = 0, int value = 0) { news({what, slot, value}); }

	virtual int sceneOf(int barrier) const = 0;
	virtual std::string nameOf(int barrier) const = 0;
	virtual std::string question(const SCMD24023 &invitation) const;
	virtual void ask(const SCMD24023 &invitation);
	virtual void showRoom() = 0; // called when the player has joined by an invitation
	virtual void closeRoom() = 0; // closes the room's screens if the server refuses to let the player leave
	virtual void fightBegins() {}
	// Returns true if the controller has handled the refusal itself. Otherwise the common message is shown.
	virtual bool seesTo(int /*command*/, int /*refusal*/) { return false; }

	const TeamSysType::Value type;
	bool inRoom = false;

private:
	template <class M, class Call> void hear(Call call); // only messages for this kind of team
	template <class M> bool succeeded(const M &reply);
	void hearWhoGetsIn();
	void hearWhoGoes();
	void hearInvitations();
	void changed(const SCMD24003 &change);
	void memberJoined(const DATA_TEAM_MEMBER &who);
	void invited(const SCMD24023 &invitation);
	int slotOf(ObjId player) const; // 0 for none

	const TeamKind &kind;
	std::optional<Team> team;
	std::optional<Team> left; // the team of leaveAtOnce(), in case the server refuses
	SCMD24021 others;
	int calls = 0;
	Invitations invitations;
};
