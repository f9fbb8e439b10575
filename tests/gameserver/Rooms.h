#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_24.h"
#include <set>

// A room in which a team gathers before its fight. A player can be in one room at a time. Bots join by themselves and
// are soon ready, so that a single player finds a team.
struct Room : std::enable_shared_from_this<Room> {
	struct Seat {
		Player *player;
		bool ready = false;
		double waitingSince = 0; // start of the current waiting time, on the wall clock
	};
	int id = 0, type = 0; // `type` is a TeamSysType
	int barrier = 0;
	int deposit = 0; // gold that each member has to deposit
	CreateTeamRoom request; // the request with which the room was opened
	std::vector<Seat> seats; // the first seat is the leader's
	std::set<ObjId> removedPlayers; // removed by the leader
	bool inFight = false;

	static std::shared_ptr<Room> of(Player &player); // null if the player is in no room
	Player &leader() const { return *seats[0].player; }
	void onFightEnded(); // returns the team to its room
	void onPlayerLeftFight(Player &player); // removes a player who has left during the fight
	void removeAllMembers(); // without notifying them
	void setReady(Player &member, bool ready); // tells all members, including this one, so that everybody sees the same
	void sendMemberList(Player &player);
	template <ServerMessage M> void sendToMembers(const M &message, const Player *except = nullptr)
	{
		for(auto &seat : seats)
			if(seat.player != except)
				seat.player->push(message);
	}
};

void leaveRoom(Player &player); // does nothing if the player is in no room
TeammatesInvited sendInvitations(Player &player, const InviteTeammates &request); // invited bots join at once
DATA_TEAM_MEMBER makeTeamMember(Player &player, bool ready);
// Lets a bot invite the player after some seconds, unless the player has found a team by then.
void scheduleBotInvitation(Player &player, int roomType);

// Registers a kind of room. Each mode does this in its own file:
//
//	const RoomKind dungeons(TeamSysType::team_dungeon, {.seatCount = 3, .start = startDungeon});
class RoomKind {
public:
	struct Rules {
		int seatCount;
		void (*start)(const std::shared_ptr<Room> &room);
		bool (*hasNoEntries)(Player &player, int barrier) = nullptr; // whether the player has used up today's entries
		// Checks whether the leader may open a room or start a fight. Returns the code of the refusal, or 0. Not used
		// for bots.
		uint8_t (*refusalForLeader)(Player &leader, const CreateTeamRoom &request) = nullptr;
		int (*requiredLevel)(int barrier) = nullptr;
		std::vector<int> (*barriersForBots)() = nullptr; // barriers for which bots open rooms
	};
	RoomKind(int type, Rules rules) : type(type), rules(rules), next(std::exchange(first, this)) {}

	static const Rules *rulesFor(int type) // null if no mode has registered this type
	{
		const RoomKind *it = first;
		while(it && it->type != type)
			it = it->next;
		return it ? &it->rules : nullptr;
	}

private:
	const int type;
	const Rules rules;
	const RoomKind *next;
	static inline const RoomKind *first = nullptr;
};
