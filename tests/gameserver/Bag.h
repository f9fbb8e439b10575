#pragma once
#include "gameserver/GameServer.h"
#include <map>

// A player's bag: items by cell, counted from 1.
struct Bag {
	int16_t cellCount = 80;
	std::map<int, DATA_GOODS_BRIEF> goods;

	int count(int goodsId) const;
	DATA_GOODS_BRIEF *findItem(ObjId itemId);
};

bool hasRoomInBag(Player &player, const std::vector<DATA_REWARD_ITEM> &rewards);
void putIntoBag(Player &player, int goodsId, int num); // goods that don't fit arrive by mail
bool takeFromBag(Player &player, int goodsId, int num); // takes nothing and returns false if there are too few
// Sends the new content of one cell. An item with num 0 empties the cell.
void sendBagCell(Player &player, const DATA_GOODS_BRIEF &item);

// Materials are a list of GoodsNum or RewardEntry, as the design tables contain them.
template <class Materials> bool hasMaterials(Player &player, const Materials &materials)
{
	for(const auto &material : materials)
		if(player.data<Bag>().count(material.goods_id) < material.num)
			return false;
	return true;
}
template <class Materials> void takeMaterials(Player &player, const Materials &materials)
{
	for(const auto &material : materials)
		takeFromBag(player, material.goods_id, material.num);
}
