/*
 * Draws random drops, by weight or by separate chances, and decides when a monster's falling hp
 * triggers them. The caller supplies the random source and the state that remembers which
 * percentages are used up.
 */
#include "core/Drops.h"
#include "net/messages/pt_12.h"
#include <cmath>

const DropRow *calcDropItem(const std::vector<DropRow> &rows, int total, RandomSource &random)
{
	// With weights 30 and 70 and a total of 100, draws 1 to 30 pick the first row and the others
	// the second. The lower limit of 1 keeps the range valid for an empty group.
	const int drawnNumber = random.fromOneTo(std::max(1, total));
	int weightSum = 0;
	for(auto &row : rows) {
		weightSum += row.prob;
		if(weightSum >= drawnNumber)
			return &row;
	}
	return nullptr;
}

std::vector<DropRow> calcIndependentDropItem(const std::vector<DropRow> &rows, RandomSource &random)
{
	constexpr int CERTAIN = 10000; // the chance of a row that is always dropped
	std::vector<DropRow> drops;
	for(auto &row : rows)
		if(random.fromOneTo(CERTAIN) <= row.prob)
			drops.push_back(row);
	return drops;
}

std::vector<DropRow> calcDropItemWithHp(double hpBefore, double hpAfter, double maxHp, const DropTable &normal,
										const DropTable &independent, DropState &state, RandomSource &random)
{
	// Returns whether this hit lowers the hp to a percentage for the first time, and remembers the percentage.
	const auto reachForFirstTime = [&](int percent, std::set<int> &reachedBefore) {
		// Rounded down: 50% of 1055 hp is 527. A hit from 600 to 500 crosses it, but one that
		// starts at 527 doesn't.
		const double threshold = std::floor(maxHp * percent / 100);
		const bool isCrossed = hpAfter <= threshold && threshold < hpBefore;
		if(!isCrossed || reachedBefore.contains(percent))
			return false;
		// Recorded before the draw, so the percentage is used up even if nothing drops, and
		// healing doesn't bring it back.
		reachedBefore.insert(percent);
		return true;
	};

	std::vector<DropRow> drops;
	for(auto &[percent, group] : normal) {
		if(!reachForFirstTime(percent, state.normal_drop))
			continue;
		const DropRow *row = calcDropItem(group.dropConf, group.totalPer, random);
		if(row)
			drops.push_back(*row);
	}
	for(auto &[percent, group] : independent) {
		if(!reachForFirstTime(percent, state.independent_drop))
			continue;
		for(auto &row : calcIndependentDropItem(group.dropConf, random))
			drops.push_back(row);
	}
	return drops;
}

DATA_REWARD_ITEM dropConfToRewardItem(const DropRow &row)
{
	return {.type = static_cast<uint8_t>(row.type), .num = row.num, .goods_id = row.id};
}

bool check_rate(double chance, RandomSource &random, int base)
{
	// A fractional chance works like its whole part: 12.5 of 100 succeeds for draws 1 to 12.
	return random.fromOneTo(base) <= chance;
}

int pickIndexByWeight(const std::vector<int> &weights, RandomSource &random)
{
	int total = 0;
	for(int weight : weights)
		total += std::max(0, weight);
	if(total == 0)
		return -1;

	const int drawnNumber = random.fromOneTo(total);
	int index = 0;
	int weightSum = std::max(0, weights[0]); // up to this index
	// Ends within the list, because the draw is at most the total. Weights 0, 5, -2 and 3 total 8,
	// and a draw of 6 gives index 3.
	while(weightSum < drawnNumber) {
		index++;
		weightSum += std::max(0, weights[index]);
	}
	return index;
}
