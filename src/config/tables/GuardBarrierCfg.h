#pragma once
#include "config/Table.h"

struct GuardBarrierRow {
	int id = 0; // its level, which is also the role level it asks for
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
