/*
 * Loads the hunting grounds, their animals, the rules for the waves and the rewards for points.
 * Animals and rewards belong to a ground through their ground_id, so the queries for a ground
 * filter by that member. The wave rules have no ground and are shared by all grounds; they are
 * looked up by wave number.
 */
#include "config/tables/HuntCfg.h"

template <class Fields> void fields(Fields &key, HuntGroundRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("lv", row.lv);
}

template <class Fields> void fields(Fields &key, HuntAnimalRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("ground_id", row.ground_id);
	key("res_id", row.res_id);
	key("lv", row.lv);
	key("move_speed", row.move_speed);
	key("escape_speed", row.escape_speed);
	key("weight", row.weight);
	key("kill_count", row.kill_count);
	key("point", row.point);
}

template <class Fields> void fields(Fields &key, HuntWaveRow &row)
{
	key.rowId(row.id);
	key("min_num", row.min_num);
	key("max_num", row.max_num);
	key("next_wave_interval", row.next_wave_interval);
}

template <class Fields> void fields(Fields &key, HuntRewardRow &row)
{
	key.rowId(row.id);
	key("ground_id", row.ground_id);
	key("require_point", row.require_point);
	key("rewards", row.rewards);
}

void HuntCfg::load()
{
	readMainFile("ini/base_hunt_ground.ini");
	animals = readMap<HuntAnimalRow>("ini/base_hunt_animal.ini");
	refresh_rules = readMap<HuntWaveRow>("ini/base_hunt_refresh_rule.ini");
	hunt_rewards = readMap<HuntRewardRow>("ini/base_hunt_reward.ini");
}

std::vector<const HuntAnimalRow *> HuntCfg::get_animals(int groundId) const
{
	return findRowsByField(animals, &HuntAnimalRow::ground_id, groundId);
}

// An interval of 0 can mean that the wave is missing or that its row says 0; the result doesn't
// tell which.
double HuntCfg::get_next_wave_interval(int wave) const
{
	const HuntWaveRow *row = findRow(refresh_rules, wave);
	return row ? row->next_wave_interval : 0;
}

std::pair<int, int> HuntCfg::get_refresh_animal_num_range(int wave) const
{
	const HuntWaveRow *row = findRow(refresh_rules, wave);
	// A missing wave gives the range 0 to 0, so a caller that picks a number from it gets no
	// animals.
	return row ? std::pair(row->min_num, row->max_num) : std::pair(0, 0);
}

// Collects the rewards of every threshold reached, not just of the highest one. With thresholds
// 100, 200 and 300, a score of 250 gives the rewards of the first two rows. Equal rewards from
// different rows are listed separately and not added up.
std::vector<RewardEntry> HuntCfg::getRewardByPoint(int points, int groundId) const
{
	std::vector<RewardEntry> rewards;
	for(auto &[id, row] : hunt_rewards)
		if(row.ground_id == groundId && row.require_point <= points)
			rewards.insert(rewards.end(), row.rewards.begin(), row.rewards.end());
	return rewards;
}

// The thresholds come in the order of the row ids and aren't sorted by points. This is the same
// order in which getRewardByPoint() goes through the rows.
std::vector<int> HuntCfg::getRequirePoint(int groundId) const
{
	std::vector<int> points;
	for(auto &[id, row] : hunt_rewards)
		if(row.ground_id == groundId)
			points.push_back(row.require_point);
	return points;
}
