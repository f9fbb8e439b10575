#pragma once
#include "core/Random.h"
#include <map>
#include <set>
#include <vector>

struct DATA_REWARD_ITEM;

// What a monster drops when its hp falls past a share of its limit.
struct DropRow {
	int type = 0; // RewardType; 0 is nothing
	int id = 0; // goods id
	int num = 0;
	int prob = 0; // weight in a pick, or the chance in 10,000 of a row that is rolled by itself
};

struct DropGroup {
	std::vector<DropRow> dropConf;
	int totalPer = 0; // what the weights are picked out of
};

using DropTable = std::map<int, DropGroup>; // by percent of the hp limit

// The percentages of one monster that have been used up.
struct DropState {
	std::set<int> normal_drop, independent_drop;
};

const DropRow *calcDropItem(const std::vector<DropRow> &rows, int total, RandomSource &random);
std::vector<DropRow> calcIndependentDropItem(const std::vector<DropRow> &rows, RandomSource &random);

// The drops of a hit, the picked rows first, then those rolled by themselves. Each percentage drops once. Not for
// battles that the server controls: it sends their drops.
std::vector<DropRow> calcDropItemWithHp(double before, double after, double limit, const DropTable &normal,
										const DropTable &independent, DropState &state, RandomSource &random);

DATA_REWARD_ITEM dropConfToRewardItem(const DropRow &row);

bool check_rate(double chance, RandomSource &random, int base = 100);

// An entry's place by weight, or -1 when no weight is positive.
int pickByWeight(const std::vector<int> &weights, RandomSource &random);

template <class Value>
const Value *get_data_by_probability(const std::vector<std::pair<Value, int>> &entries, RandomSource &random)
{
	std::vector<int> weights;
	for(auto &entry : entries)
		weights.push_back(entry.second);
	const int place = pickByWeight(weights, random);
	return place < 0 ? nullptr : &entries[place].first;
}
