#pragma once
#include "config/Table.h"

// The rewards for a range of ranks, both ends included. Used for many rankings.
struct RankRewardRow {
	int id = 0;
	int start_rank = 0, end_rank = 0;
	std::vector<RewardEntry> rewards;
};

template <class Fields> void fields(Fields &key, RankRewardRow &row)
{
	key.rowId(row.id);
	key("start_rank", row.start_rank);
	key("end_rank", row.end_rank);
	key("rewards", row.rewards);
}

class RankRewards : public Table<RankRewardRow> {
public:
	const std::vector<RewardEntry> *getRewardByRank(int rank) const;
};
