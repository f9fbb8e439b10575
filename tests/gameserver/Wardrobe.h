#pragma once
#include "gameserver/Bag.h"
#include "net/messages/pt_15.h"
#include <random>

// The equipment that the player and the mount wear, by part.
struct Wardrobe {
	std::map<int, DATA_GOODS_BRIEF> worn, mountWorn;
	ObjId washedItem; // the item whose washing result the player has to accept or reject
	std::vector<DATA_WASH_RESULT> washResult;
	std::mt19937 random{7}; // fixed seed: the same sequence for every player

	DATA_GOODS_BRIEF *wornItemAt(int part);
	DATA_GOODS_BRIEF *findWorn(ObjId itemId);
	bool rollPercent(int percent) { return int(random() % 100) < percent; }
};

DATA_EQUIP_INFO newEquipInfo(int goodsId); // for an item without any upgrades
void wearNewItem(Player &player, int goodsId, int strengthenStep); // for tests: creates the item and puts it on
// Call this after changing a worn item. It updates and sends the attributes of the item and of the player.
void updateWornItem(Player &player, DATA_GOODS_BRIEF &item);
void updateWornAttributes(Player &player);
int strengtheningPrice(int steps); // price of this many steps of strengthening together, in coins
int jadeLevel(int stoneGoodsId);
