#pragma once
#include "config/Table.h"

struct GuardBarrierRow {
	int id = 0; // number of the level, which is also the hero level that opens it
	std::string name;
	int scene_id = 0;
	int image = 0; // number of a half-length portrait
	std::vector<RewardEntry> first_passed_rewards;
};

class GuardBarrierCfg : public Table<GuardBarrierRow> {
public:
	void load() override;
	const GuardBarrierRow *get_barrier(int level) const { return get(level); }
};
