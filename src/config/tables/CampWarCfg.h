#pragma once
#include "config/Table.h"

struct CampWarResourceRow {
	int id = 0;
	int resource_type = 0, resource_size = 0;
	int required_time = 0; // seconds needed to mine the vein
	std::vector<RewardEntry> basic_rewards; // rewards per hour
};

class CampWarCfg : public Table<CampWarResourceRow> {
public:
	void load() override;
};
