#pragma once
#include "config/Table.h"

// How drops look and behave on the ground, by RewardType.
struct DropItemTpltRow {
	int type = 0;
	int res_id = 0;
	double duration = 0; // seconds until the drop is collected automatically or vanishes; 0 for never
	int collect_res_id = 0; // effect when the drop is picked up; 0 for the default
};

class DropItemTpltCfg : public Table<DropItemTpltRow> {
public:
	void load() override;
};
