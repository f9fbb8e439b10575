#pragma once
#include "gameserver/Days.h"
#include "gameserver/Line.h"
#include "net/messages/Records.h"
#include <any>
#include <typeindex>

class GameServer;

constexpr int BORN_X = 480, BORN_Y = 120; // the usual starting point in a scene

// A role and everything that the server knows about it. The data of a feature is lost when the server ends, unless the
// feature registers it with Kept (Kept.h).
class Player {
public:
	Player(GameServer &server, ObjId id) : server(server), id(id) {}

	template <ServerMessage M> void push(const M &message) // has no effect while the player is offline
	{
		if(line)
			line->send(message);
	}

	// The data of one feature, created when it is first requested. T is the feature's own type, such as MailBox.
	template <class T> T &data()
	{
		std::any &entry = parts[typeid(T)];
		if(!entry.has_value())
			entry = T();
		return std::any_cast<T &>(entry);
	}
	// Like `data`, but for data that is reset every day, such as ModeTimes.
	template <class T> T &dailyData()
	{
		auto &dayAndData = data<std::pair<int, T>>();
		const int today = the<Days>().dayNumber();
		if(dayAndData.first != today)
			dayAndData = {today, T()};
		return dayAndData.second;
	}

	GameServer &server;
	const ObjId id;
	OwnHero role;
	Line *line = nullptr; // null while offline, and for bots

	ObjId scene;
	int16_t x = 0, y = 0;
	int16_t townX = BORN_X, townY = BORN_Y; // the last position in town
	bool hidesOthers = false;
	bool newcomer = false; // hasn't finished the first dungeon yet

private:
	std::unordered_map<std::type_index, std::any> parts;
};
