#pragma once
#include "config/Table.h"

struct GuardBarrierRow {
	int id = 0; // level of the barrier, which is also the required role level
	std::string name;
	int scene_id = 0;
	int image = 0; // half figure
	std::vector<RewardEntry> first_passed_rewards;
};

class GuardBarrierCfg : public Table<GuardBarrierRow> {
public:
	void load() override;
	const GuardBarrierRow *get_barrier(int level) const { return get(level); }
};
