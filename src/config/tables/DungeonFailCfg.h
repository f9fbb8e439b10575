#pragma once
#include "config/Table.h"

// Functions that are recommended after a defeat, by role level.
struct DungeonFailRow {
	int id = 0;
	int min_lv = 0, max_lv = 0; // role level, both included
	int recommend_id = 0; // FunctionIDS
	std::vector<int> function_ids; // offered if there is something to do in them
};

class DungeonFailCfg : public Table<DungeonFailRow> {
public:
	void load() override;
	const DungeonFailRow *getDungeonFailRecommend(int level) const;
};
