#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_15.h"
#include <map>
#include <random>

// What mounts could wear has a bag of its own; what they wear stands in the Wardrobe.
struct MountGear {
	int16_t cells = 16;
	std::map<int, DATA_GOODS_BRIEF> goods; // by cell
	std::mt19937 chance{11}; // the same luck for everybody
};

int putIntoMountBag(Player &player, int goodsId, int num); // returns how many have no room there
bool isMountGear(Player &player, ObjId id); // in the bag or worn
SCMD15010 putOnMount(Player &player, ObjId id);
SCMD15011 takeOffMount(Player &player, ObjId id);
