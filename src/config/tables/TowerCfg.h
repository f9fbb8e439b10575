#pragma once
#include "config/tables/RankRewards.h"

struct TowerFloorRow {
	int id = 0; // number of the floor, from 1
	std::string name, desc;
	std::vector<RewardEntry> reward, spec_reward;
	int power = 0; // recommended combat power
	int time_limit = 0; // in seconds, 0 for no limit
	int pass_condition = 0;
	std::string pass_condition_desc;
	int scene_id = 0;
};

class TowerCfg : public Table<TowerFloorRow> {
public:
	void load() override;
	const std::map<int, RankRewardRow> &getAllRankReward() const { return rankRewards; }
	int getTowerFloors() const { return static_cast<int>(rows.size()); }

private:
	std::map<int, RankRewardRow> rankRewards;
};
