#pragma once
#include "config/Table.h"

// How items dropped in battle look and behave on the ground. The id is a RewardType.
struct DropItemTpltRow {
	int type = 0;
	int res_id = 0;
	double duration = 0; // seconds until the item is collected automatically or disappears; 0 for never
	int collect_res_id = 0; // resource of the effect that is shown when the item is picked up; 0 for the default
};

class DropItemTpltCfg : public Table<DropItemTpltRow> {
public:
	void load() override;
};
