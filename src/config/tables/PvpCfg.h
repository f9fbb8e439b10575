#pragma once
#include "config/Table.h"

struct PvpPositionRow {
	int level = 0; // from 1 on
	std::string name;
	int exp_limit = 0; // experience needed to reach the next position
	int base_exp = 0; // experience that each duel brings
	std::vector<RewardEntry> upgrade_rewards;
};

// The positions that players reach by winning matched duels.
class PvpCfg : public Table<PvpPositionRow> {
public:
	void load() override;
	const PvpPositionRow *get_position(int level) const { return get(level); }
};
