#pragma once
#include "config/Table.h"

// Game functions that are recommended to the player after a defeat, depending on the hero's level.
struct DungeonFailRow {
	int id = 0;
	int min_lv = 0, max_lv = 0; // range of hero levels, both included
	int recommend_id = 0; // a FunctionIDS, recommended if none of `function_ids` is useful now
	std::vector<int> function_ids; // only recommended while the player can do something there
};

class DungeonFailCfg : public Table<DungeonFailRow> {
public:
	void load() override;
	const DungeonFailRow *getDungeonFailRecommend(int level) const;
};
