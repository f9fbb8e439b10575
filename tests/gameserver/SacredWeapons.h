#pragma once
#include "config/Notations.h"
#include "net/messages/pt_15.h"
#include <map>

class Player;

// The sacred weapons of a role, by their rows.
struct SacredWeapons {
	std::map<int, DATA_SACRED_WEAPON> all;
	std::map<int, std::vector<AttrValue>> gained; // by the materials that went into them

	DATA_SACRED_WEAPON *find(int weapon);
};

bool wakeSacredWeapon(Player &player, int weapon); // false when he has it
