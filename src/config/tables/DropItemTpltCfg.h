#pragma once
#include "config/Table.h"

// What lies on the ground, by RewardType.
struct DropItemTpltRow {
	int type = 0;
	int res_id = 0;
	double duration = 0; // seconds until it is collected by itself or vanishes; 0 stays
	int collect_res_id = 0; // the effect of picking it up; 0 for the common one
};

class DropItemTpltCfg : public Table<DropItemTpltRow> {
public:
	void load() override;
};
