/*
 * Finds the first range, in id order, that contains the rank, or null.
 */
#include "config/tables/RankRewards.h"

const std::vector<RewardEntry> *RankRewards::getRewardByRank(int rank) const
{
	for(auto &[id, row] : rows)
		if(row.start_rank <= rank && rank <= row.end_rank)
			return &row.rewards;
	return nullptr;
}
