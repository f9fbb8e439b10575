#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_24.h"
#include <set>

// A room in which a team gathers before its fight. Who is in none may join; of people whom nobody plays some come by
// themselves, and are soon ready, so that a single player finds a team.
struct Room : std::enable_shared_from_this<Room> {
	struct Seat {
		Player *player;
		bool ready = false;
		double since = 0; // on the wall clock
	};
	int id = 0, type = 0; // TeamSysType
	int barrier = 0;
	int deposit = 0; // gold that each leaves
	CCMD24004 asked; // by the player who opened it
	std::vector<Seat> seats; // the first one leads
	std::set<ObjId> sentAway; // by him
	bool fights = false;

	static std::shared_ptr<Room> of(Player &player); // null when he is in none
	Player &leader() const { return *seats[0].player; }
	void fightIsOver(); // they are a team as before
	void goOnWithout(Player &who); // he has left them in the midst of their fight
	void scatter(); // nobody is in it any more; they know why
	void tellTeam(Player &player); // who is in it
	template <ServerMessage M> void tell(const M &message, const Player *but = nullptr)
	{
		for(auto &seat : seats)
			if(seat.player != but)
				seat.player->push(message);
	}
};

void leaveRoom(Player &player); // if he is in one
SCMD24022 invite(Player &player, const CCMD24022 &asked); // whom nobody plays, he comes
DATA_TEAM_MEMBER asMember(Player &player, bool ready);
void callSoon(Player &player, int type); // somebody whom nobody plays, if he finds no team before

// What a kind of rooms is for. It stands in the file of its mode:
//
//	const RoomKind dungeons(TeamSysType::team_dungeon, {.places = 3, .start = startDungeon});
class RoomKind {
public:
	struct Rules {
		int places;
		void (*start)(const std::shared_ptr<Room> &room);
		bool (*lacksTimes)(Player &player, int barrier) = nullptr; // today
		// What a played leader needs to open a room, and for each fight; how the server refuses him, or 0.
		uint8_t (*brings)(Player &leader, const CCMD24004 &asked) = nullptr;
		int (*levelFor)(int barrier) = nullptr;
		std::vector<int> (*barriers)() = nullptr; // for which others have rooms too
	};
	RoomKind(int type, Rules rules) : type(type), rules(rules), next(std::exchange(first, this)) {}

	static const Rules *of(int type) // null for none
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
