/*
 * Reads the runner courses, and the score rewards as one list for each course level.
 */
#include "config/tables/ParkourCfg.h"
#include <algorithm>

template <class Fields> void fields(Fields &key, ParkourBarrierRow &row)
{
	key.rowId(row.id);
	key("scene_id", row.scene_id);
}

template <class Fields> void fields(Fields &key, ParkourScoreRow &row)
{
	key("barrier_lv", row.barrier_lv);
	key("points", row.score);
	key("rewards", row.reward);
}

void ParkourCfg::load()
{
	readMainFile("ini/base_parkour_barrier.ini");
	// The lists below grow by appending, so a second load would double the rewards without this.
	mScoreReward.clear();
	readRows<ParkourScoreRow>("ini/base_parkour_reward.ini",
							  [&](auto &, ParkourScoreRow row) { mScoreReward[row.barrier_lv].push_back(row); });
	// Rewards are sorted from the highest score down; those with equal scores keep their order in
	// the file.
	for(auto &[level, steps] : mScoreReward)
		std::stable_sort(steps.begin(), steps.end(), [](auto &a, auto &b) { return a.score > b.score; });
}

const std::vector<ParkourScoreRow> *ParkourCfg::getScoreRewardsByLevel(int level) const
{
	return findRow(mScoreReward, level);
}
