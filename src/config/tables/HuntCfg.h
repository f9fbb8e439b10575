#pragma once
#include "config/Table.h"

// A hunting ground, where the player shoots animals for points.
struct HuntGroundRow {
	int id = 0;
	std::string name;
	int lv = 0; // hero level that opens the ground
};

struct HuntAnimalRow {
	int id = 0;
	std::string name;
	int ground_id = 0, res_id = 0, lv = 0;
	double move_speed = 0, escape_speed = 0; // in pixels per second
	int weight = 0; // how often this animal is chosen for a wave, compared with the weights of the others
	int kill_count = 0; // number of hits needed to kill the animal
	int point = 0;
};

struct HuntWaveRow {
	int id = 0; // number of the wave, from 1
	int min_num = 0, max_num = 0; // range for the number of animals in the wave
	double next_wave_interval = 0; // seconds until the next wave
};

struct HuntRewardRow {
	int id = 0, ground_id = 0;
	int require_point = 0;
	std::vector<RewardEntry> rewards;
};

class HuntCfg : public Table<HuntGroundRow> {
public:
	void load() override;
	const std::map<int, HuntGroundRow> &get_grounds() const { return all(); }
	std::vector<const HuntAnimalRow *> get_animals(int groundId) const;
	const HuntAnimalRow *get_animal(int id) const { return findRow(animals, id); }

	int get_max_waves() const { return countKeysUntilGap(refresh_rules); }
	double get_next_wave_interval(int wave) const; // 0 if the wave doesn't exist
	// Smallest and largest number of animals in the wave.
	std::pair<int, int> get_refresh_animal_num_range(int wave) const;

	std::vector<RewardEntry> getRewardByPoint(int points, int groundId) const;
	std::vector<int> getRequirePoint(int groundId) const;

private:
	std::map<int, HuntAnimalRow> animals;
	std::map<int, HuntWaveRow> refresh_rules;
	std::map<int, HuntRewardRow> hunt_rewards;
};
