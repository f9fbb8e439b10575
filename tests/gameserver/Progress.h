#pragma once
#include "engine/Runtime.h"
#include "gameserver/GameServer.h"

struct RewardEntry;

// Gives rewards to a player: experience, money, and goods for the bag. New levels also unlock functions.
void giveRewards(Player &player, const std::vector<DATA_REWARD_ITEM> &rewards);
std::vector<DATA_REWARD_ITEM> rewardsForCareer(const std::vector<RewardEntry> &entries, int career);
void mergeRewards(std::vector<DATA_REWARD_ITEM> &target, const std::vector<DATA_REWARD_ITEM> &added);

// Points to the player's amount of a currency, by RewardType. Null if the type isn't a currency.
int *currencyAmount(Player &player, int currency);
bool pay(Player &player, int currency, int amount); // takes nothing and returns false if the player has too little
void sendCurrencyAmount(Player &player, int currency);

// A design table, loaded when it is first requested.
template <class Table> Table &table()
{
	auto &loaded = the<Table>();
	if(loaded.all().empty())
		loaded.load();
	return loaded;
}

// For data that was restored from the role file: removes the entries whose rows are missing in the table, because an
// update of the game has removed them.
template <class Table, class Entries> void forgetRemovedRows(Entries &entriesById)
{
	std::erase_if(entriesById, [](auto &entry) { return !table<Table>().get(entry.first); });
}
