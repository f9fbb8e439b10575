#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_15.h"
#include <map>
#include <random>

// The bag for mount equipment. The pieces that the mount wears are in the Wardrobe.
struct MountGear {
	int16_t cells = 16;
	std::map<int, DATA_GOODS_BRIEF> goods; // by cell
	std::mt19937 random{11}; // fixed seed: the same sequence for every player
};

int putIntoMountBag(Player &player, int goodsId, int num); // returns how many didn't fit
bool ownsMountGear(Player &player, ObjId itemId); // in the bag or worn by the mount
ItemEquipped equipOnMount(Player &player, ObjId itemId);
ItemUnequipped unequipFromMount(Player &player, ObjId itemId);
