/*
 * Loads two tables: the floors become the main rows, whose number is also the floor count, and the
 * rank rewards go to a map of their own.
 */
#include "config/tables/TowerCfg.h"

template <class Fields> void fields(Fields &key, TowerFloorRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("desc", row.desc);
	key("reward", row.reward);
	key("spec_reward", row.spec_reward);
	key("power", row.power);
	key("time_limit", row.time_limit);
	key("pass_condition", row.pass_condition);
	key("pass_condition_desc", row.pass_condition_desc);
	key("scene_id", row.scene_id);
}

void TowerCfg::load()
{
	readMainFile("ini/base_tower_barrier.ini");
	rankRewards = readMap<RankRewardRow>("ini/base_tower_rank_reward.ini");
}
