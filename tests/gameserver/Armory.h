#pragma once
#include "gameserver/Bag.h"
#include "net/messages/pt_15.h"
#include <random>

// The weapon of the hero's career, with its stones.
struct Armory {
	static constexpr int BAG_CELLS = 160, FOUND_CELLS = 24; // cells of the stone bag, and cells for newly found stones

	int forgeLevel = 0, strengthenStep = 0, luck = 0;
	int searchPlace = 1; // where the player searches for stones, 1 to 5; each place has its own price
	std::map<int, int> foundStones; // goods ids by cell
	std::map<ObjId, DATA_WEAPON_STONE> stonesInBag, insertedStones;
	int64_t lastId = 500000;
	std::mt19937 random{11}; // fixed seed: the same sequence for every player

	bool rollPercent(int percent) { return int(random() % 100) < percent; }
	int findFreeCell() const; // in the stone bag; 0 if it is full
	DATA_WEAPON_STONE *findStone(ObjId stoneId);
};

DATA_WEAPON_STONE *addStoneToBag(Player &player, int goodsId, int level = 1); // null if the stone bag is full
EquipmentStrengthened strengthenWeapon(Player &player);
int updateWeaponAttributes(Player &player); // updates the hero's attributes; returns the power of the weapon
