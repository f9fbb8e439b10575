#pragma once
#include "gameserver/Days.h"
#include "gameserver/Line.h"
#include "net/messages/Records.h"
#include <any>
#include <typeindex>

class GameServer;

constexpr int BORN_X = 480, BORN_Y = 120; // where everybody begins in a scene

// A role and what the server remembers of it: in memory only, unless Kept.h has it kept.
class Player {
public:
	Player(GameServer &server, ObjId id) : server(server), id(id) {}

	template <ServerMessage M> void push(const M &message) // lost while the player is away
	{
		if(line)
			line->send(message);
	}

	// A feature's own part, made when it is first asked for: player.its<MailBox>().
	template <class T> T &its()
	{
		std::any &part = parts[typeid(T)];
		if(!part.has_value())
			part = T();
		return std::any_cast<T &>(part);
	}
	// One that begins anew each day: player.today<ModeTimes>().
	template <class T> T &today()
	{
		auto &daily = its<std::pair<int, T>>();
		if(const int day = the<Days>().today(); day != daily.first)
			daily = {day, T()};
		return daily.second;
	}

	GameServer &server;
	const ObjId id;
	SCMD13000 role;
	Line *line = nullptr; // null while away

	ObjId scene;
	int16_t x = 0, y = 0;
	int16_t townX = BORN_X, townY = BORN_Y; // where it stood last, in the town
	bool hidesOthers = false;
	bool newcomer = false; // he hasn't come through his first dungeon

private:
	std::unordered_map<std::type_index, std::any> parts;
};
