#pragma once
#include "engine/Runtime.h"
#include "gameserver/GameServer.h"

struct RewardEntry;

// What a role gains: experience with its levels and the functions that they open, money, and goods in the bag.
void give(Player &player, const std::vector<DATA_REWARD_ITEM> &rewards);
std::vector<DATA_REWARD_ITEM> rewardsOf(const std::vector<RewardEntry> &entries, int career);
void pile(std::vector<DATA_REWARD_ITEM> &all, const std::vector<DATA_REWARD_ITEM> &more); // what is alike in one heap

// A currency of the role by its RewardType; null for what is none.
int *purse(Player &player, int type);
bool pay(Player &player, int type, int amount); // false, and nothing taken, when it is too much
void tellPurse(Player &player, int type); // its new value

// A table of the game, read when it is first asked for.
template <class Table> Table &table()
{
	auto &its = the<Table>();
	if(its.all().empty())
		its.load();
	return its;
}
