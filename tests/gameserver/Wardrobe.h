#pragma once
#include "gameserver/Bag.h"
#include "net/messages/pt_15.h"
#include <random>

// What a role wears, by part, and what his mount does.
struct Wardrobe {
	std::map<int, DATA_GOODS_BRIEF> worn, mountWorn;
	ObjId washed; // waits to be kept or thrown away
	std::vector<DATA_WASH_RESULT> washResult;
	std::mt19937 chance{7}; // the same luck for everybody

	DATA_GOODS_BRIEF *at(int part);
	DATA_GOODS_BRIEF *find(ObjId id);
	bool happens(int percent) { return int(chance() % 100) < percent; }
};

DATA_EQUIP_INFO newEquipInfo(int goodsId); // of a piece that nobody has worked on
void wear(Player &player, int goodsId, int step); // for tests: out of thin air
// After a worn item changed: what it is worth, for itself and for the role that wears it.
void tellWorn(Player &player, DATA_GOODS_BRIEF &item);
void tellWornStrength(Player &player);
int strengthenedFor(int step); // what so many steps cost together
int jadeLevel(int stone);
