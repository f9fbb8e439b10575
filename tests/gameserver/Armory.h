#pragma once
#include "gameserver/Bag.h"
#include "net/messages/pt_15.h"
#include <random>

// The weapon of the hero's career, with its stones.
struct Armory {
	static constexpr int STONES = 160, FOUND = 24; // cells of the stone bag, and cells for newly found stones

	int forge = 0, step = 0, luck = 0;
	int place = 1; // the place where the player searches for stones
	std::map<int, int> found; // goods ids by cell
	std::map<ObjId, DATA_WEAPON_STONE> bag, loaded;
	int64_t lastId = 500000;
	std::mt19937 chance{11}; // fixed seed: the same sequence for every player

	bool happens(int percent) { return int(chance() % 100) < percent; }
	int freeCell() const; // in the stone bag; 0 if it is full
	DATA_WEAPON_STONE *find(ObjId id);
};

DATA_WEAPON_STONE *putStone(Player &player, int goodsId, int level = 1); // null if the stone bag is full
SCMD15014 strengthenWeapon(Player &player);
int tellArmoryStrength(Player &player); // updates the hero's attributes; returns the power of the weapon
