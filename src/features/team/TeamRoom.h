#pragma once
#include "core/Enums.h"
#include "engine/Signal.h"
#include "features/team/Invitations.h"

struct TeamKind;

// What has happened in a room.
struct RoomNews {
	enum What {
		created, // by the player
		entered, // he has joined one
		left, // he isn't in one any more, for whatever reason
		joined, // somebody, in `slot`; also below
		quit,
		ready, // `value`: or not any more
		selfReady, // the player, as his own button shows it
		sentAway, // by the player, who leads
		barrierChanged, // to `value`
		called, // his invitations are on their way
		begins, // their fight: the server will let them in
	} what;
	int slot = 0, value = 0;
};

// A room in which a team gathers before the server lets it fight. The controller of each kind of teams is one: it says
// what the team fights for and how its screen opens. All else is common to them, but for what TeamKind.cpp lists.
//
//	class MultiCopyController : public TeamRoom {
//		MultiCopyController() : TeamRoom(TeamSysType::team_dungeon) {}
//
// Screens show the team and hear its `news`.
class TeamRoom {
public:
	using Team = DATA_TEAM_INFO_DETAIL; // a place where nobody is has a member without an id
	explicit TeamRoom(TeamSysType::Value type);
	virtual ~TeamRoom() = default;

	void createRoom(int barrier, bool forGold = false, std::optional<uint8_t> rewards = {}); // so many times as much
	void joinRoom(int team);
	void leaveTeam(); // who leads it dissolves it
	void setReady(bool ready);
	void kickPlayer(ObjId player);
	void startFight();
	void queryInvitable(int barrier);
	void inviteFriends(int barrier, const std::vector<ObjId> &players);
	void inviteAll(int barrier);
	void acceptInvitation(int team, int barrier);
	void whenFightIsHere(int barrier, std::function<void()> then); // a small package fetches it first

	const Team *getTeamInfo() const { return team ? &*team : nullptr; } // null without a team
	const DATA_TEAM_MEMBER *member(int slot) const; // from 1; null when nobody is there
	int slots() const { return team ? team->team_members.size() : 0; }
	bool isLeader() const;
	bool getIsInRoom() const { return inRoom; } // not while the team fights
	const SCMD24021 &invitable() const { return others; }
	int getInviteAllCounter() const { return calls; } // for this room
	const std::optional<SCMD24023> &lastInvitation() const { return invitations.waiting(); }
	void onClickMainUiInvitation(); // asks whether he accepts the one that waits

	Signal<const RoomNews &> news;

protected:
	void listen(); // in the controller's `start`
	bool getIn(const Team &told); // false when he is elsewhere by now
	void enter(const Team &told, RoomNews::What how);
	void take(const Team &told); // as it is now; tells nobody
	void forget();
	void leaveAtOnce(); // he is out of it until the server says no
	void tellRoom(RoomNews::What what, int slot = 0, int value = 0) { news({what, slot, value}); }

	virtual int sceneOf(int barrier) const = 0; // the first in which it is fought for
	virtual std::string nameOf(int barrier) const = 0;
	virtual std::string question(const SCMD24023 &invitation) const;
	virtual void ask(const SCMD24023 &invitation); // whether he accepts it
	virtual void showRoom() = 0; // he has accepted an invitation
	virtual void closeRoom() = 0; // its screens: he can't leave otherwise
	virtual void fightBegins() {}
	virtual bool seesTo(int /*command*/, int /*refusal*/) { return false; } // in place of the common text

	const TeamSysType::Value type;
	bool inRoom = false;

private:
	template <class M, class Call> void hear(Call call); // of this kind of teams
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
	std::optional<Team> left; // at once; the server may still refuse
	SCMD24021 others;
	int calls = 0;
	Invitations invitations;
};
