#include "core/Drops.h"
#include "net/messages/pt_12.h"
#include <cmath>

const DropRow *calcDropItem(const std::vector<DropRow> &rows, int total, RandomSource &random)
{
	const int drawn = random.fromOneTo(std::max(1, total));
	int sum = 0;
	for(auto &row : rows)
		if((sum += row.prob) >= drawn)
			return &row;
	return nullptr;
}

std::vector<DropRow> calcIndependentDropItem(const std::vector<DropRow> &rows, RandomSource &random)
{
	std::vector<DropRow> kept;
	for(auto &row : rows)
		if(random.fromOneTo(10000) <= row.prob)
			kept.push_back(row);
	return kept;
}

std::vector<DropRow> calcDropItemWithHp(double hpBefore, double hpAfter, double maxHp, const DropTable &normal,
										const DropTable &independent, DropState &state, RandomSource &random)
{
	std::vector<DropRow> drops;
	const auto crossed = [&](int percent, std::set<int> &used) {
		const double threshold = std::floor(maxHp * percent / 100);
		return hpAfter <= threshold && threshold < hpBefore && used.insert(percent).second;
	};
	for(auto &[percent, group] : normal)
		if(crossed(percent, state.normal_drop))
			if(const DropRow *row = calcDropItem(group.dropConf, group.totalPer, random))
				drops.push_back(*row);
	for(auto &[percent, group] : independent)
		if(crossed(percent, state.independent_drop))
			for(auto &row : calcIndependentDropItem(group.dropConf, random))
				drops.push_back(row);
	return drops;
}

DATA_REWARD_ITEM dropConfToRewardItem(const DropRow &row)
{
	return {.type = static_cast<uint8_t>(row.type), .num = row.num, .goods_id = row.id};
}

bool check_rate(double chance, RandomSource &random, int base)
{
	return random.fromOneTo(base) <= chance;
}

int pickIndexByWeight(const std::vector<int> &weights, RandomSource &random)
{
	int total = 0;
	for(int weight : weights)
		total += std::max(0, weight);
	if(total == 0)
		return -1;
	int drawn = random.fromOneTo(total);
	size_t place = 0;
	while((drawn -= std::max(0, weights[place])) > 0)
		place++;
	return place;
}
