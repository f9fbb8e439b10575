#pragma once
#include "engine/Runtime.h"
#include "gameserver/GameServer.h"

struct RewardEntry;

// Gives rewards to a player: experience, money, and goods for the bag. New levels also unlock functions.
void give(Player &player, const std::vector<DATA_REWARD_ITEM> &rewards);
std::vector<DATA_REWARD_ITEM> rewardsOf(const std::vector<RewardEntry> &entries, int career);
// Adds `more` to `all`, merging equal items.
void pile(std::vector<DATA_REWARD_ITEM> &all, const std::vector<DATA_REWARD_ITEM> &more);

// Points to the player's amount of a currency, by RewardType. Null if the type isn't a currency.
int *purse(Player &player, int type);
bool pay(Player &player, int type, int amount); // takes nothing and returns false if the player has too little
void tellPurse(Player &player, int type);

// A design table, loaded when it is first requested.
template <class Table> Table &table()
{
	auto &its = the<Table>();
	if(its.all().empty())
		its.load();
	return its;
}
