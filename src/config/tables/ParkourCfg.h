#pragma once
#include "config/Table.h"

// A course of the runner game.
struct ParkourBarrierRow {
	int id = 0; // also the hero level that opens the course
	int scene_id = 0;
};

struct ParkourScoreRow {
	int barrier_lv = 0;
	int score = 0; // score needed for the reward
	std::vector<RewardEntry> reward;
};

class ParkourCfg : public Table<ParkourBarrierRow> {
public:
	void load() override;
	const ParkourBarrierRow *get_barrier(int id) const { return get(id); }
	const std::map<int, ParkourBarrierRow> &get_barriers() const { return all(); }
	const std::vector<ParkourScoreRow> *getScoreRewardsByLevel(int level) const; // highest score first

private:
	std::map<int, std::vector<ParkourScoreRow>> mScoreReward;
};
