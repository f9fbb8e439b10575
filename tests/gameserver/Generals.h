#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"
#include <map>

// The generals of a role, by their rows.
struct Generals {
	std::map<int, DATA_GENERAL_INFO> won;

	DATA_GENERAL_INFO *find(ObjId id);
};

DATA_GENERAL_INFO &win(Player &player, int general, int level = 1, int star = 1); // for tests: out of thin air
void tellOnCamp(Player &player); // who fights beside him
