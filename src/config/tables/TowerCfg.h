#pragma once
#include "config/tables/RankRewards.h"

struct TowerFloorRow {
	int id = 0; // the floor, from 1 on
	std::string name, desc;
	std::vector<RewardEntry> reward, spec_reward;
	int power = 0; // recommended power
	int time_limit = 0; // seconds, 0 for none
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
