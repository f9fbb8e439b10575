#pragma once
#include "config/Notations.h"
#include "net/messages/pt_15.h"
#include <map>

class Player;

// A player's sacred weapons, by the id of their table row.
struct SacredWeapons {
	std::map<int, DATA_SACRED_WEAPON> all;
	std::map<int, std::vector<AttrValue>> materialAttributes; // attributes gained from materials, by weapon

	DATA_SACRED_WEAPON *find(int weaponId);
};

bool activateSacredWeapon(Player &player, int weaponId); // false if the player already has it
