#pragma once
#include "core/Random.h"
#include <map>
#include <set>
#include <vector>

struct DATA_REWARD_ITEM;

// One thing that a monster may drop. Monsters drop things when their hp falls to certain percentages of the maximum.
struct DropRow {
	int type = 0; // RewardType; 0 is nothing
	int id = 0; // goods id
	int num = 0;
	int prob = 0; // weight in a normal group; chance in 1/10000 in an independent one
};

struct DropGroup {
	std::vector<DropRow> dropConf;
	int totalPer = 0; // sum of the weights
};

using DropTable = std::map<int, DropGroup>; // by percentage of the maximum hp

// The hp percentages at which a monster has already dropped something, since each counts only once.
struct DropState {
	std::set<int> normal_drop, independent_drop;
};

// Picks one row by weight. `total` is the sum of the weights.
const DropRow *calcDropItem(const std::vector<DropRow> &rows, int total, RandomSource &random);
// Picks each row with its own chance.
std::vector<DropRow> calcIndependentDropItem(const std::vector<DropRow> &rows, RandomSource &random);

// Returns what a monster drops when a hit lowers its hp. A normal group drops one row, picked by weight. In an
// independent group, each row has its own chance. Not for battles controlled by the server, which sends the drops
// itself.
std::vector<DropRow> calcDropItemWithHp(double hpBefore, double hpAfter, double maxHp, const DropTable &normal,
										const DropTable &independent, DropState &state, RandomSource &random);

DATA_REWARD_ITEM dropConfToRewardItem(const DropRow &row);

bool check_rate(double chance, RandomSource &random, int base = 100);

// Picks a random index by weight. Returns -1 if no weight is positive.
int pickIndexByWeight(const std::vector<int> &weights, RandomSource &random);

template <class Value>
const Value *get_data_by_probability(const std::vector<std::pair<Value, int>> &entries, RandomSource &random)
{
	std::vector<int> weights;
	for(auto &entry : entries)
		weights.push_back(entry.second);
	const int index = pickIndexByWeight(weights, random);
	return index < 0 ? nullptr : &entries[index].first;
}
