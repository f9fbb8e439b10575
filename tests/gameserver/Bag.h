#pragma once
#include "gameserver/GameServer.h"
#include <map>

// A role's bag by cells, from 1.
struct Bag {
	int16_t cells = 80;
	std::map<int, DATA_GOODS_BRIEF> goods;

	int count(int goodsId) const;
	DATA_GOODS_BRIEF *find(ObjId id);
};

bool hasRoom(Player &player, const std::vector<DATA_REWARD_ITEM> &gains);
void putIntoBag(Player &player, int goodsId, int num); // what has no room comes by mail
bool takeFromBag(Player &player, int goodsId, int num); // false, and nothing taken, when there are too few
void tellCell(Player &player, const DATA_GOODS_BRIEF &item); // as it is now; num 0 empties the cell
