#pragma once
#include "gameserver/GameServer.h"
#include <map>

// A player's bag: items by cell, counted from 1.
struct Bag {
	int16_t cells = 80;
	std::map<int, DATA_GOODS_BRIEF> goods;

	int count(int goodsId) const;
	DATA_GOODS_BRIEF *find(ObjId id);
};

bool hasRoom(Player &player, const std::vector<DATA_REWARD_ITEM> &gains);
void putIntoBag(Player &player, int goodsId, int num); // sends by mail what doesn't fit
bool takeFromBag(Player &player, int goodsId, int num); // takes nothing and returns false if there are too few
void tellCell(Player &player, const DATA_GOODS_BRIEF &item); // sends the content of one cell; num 0 means empty
