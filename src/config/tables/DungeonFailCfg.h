#pragma once
#include "config/Table.h"

// Where a beaten hero of some level grows stronger.
struct DungeonFailRow {
	int id = 0;
	int min_lv = 0, max_lv = 0; // role level, both included
	int recommend_id = 0; // FunctionIDS
	std::vector<int> function_ids; // offered when there is something to do
};

class DungeonFailCfg : public Table<DungeonFailRow> {
public:
	void load() override;
	const DungeonFailRow *getDungeonFailRecommend(int level) const;
};
