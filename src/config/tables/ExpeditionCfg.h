#pragma once
#include "config/Table.h"

struct ExpeditionRow {
	int id = 0; // position of the barrier on the route, from 1
	std::string name;
	int page = 0; // page of the map that shows the barrier
	double entry_x = 0, entry_y = 0; // position of the barrier on the page
	std::string entry_img; // picture of the barrier: name of a frame, without ".png"
	std::vector<int> mons; // ids of up to three monsters that defend the barrier
	int scene_id = 0;
	std::vector<RewardEntry> reward, first_pass_reward;
};

class ExpeditionCfg : public Table<ExpeditionRow> {
public:
	void load() override;
	int get_total_barrier() const { return countKeysUntilGap(rows); }
	int get_total_page() const;
	std::vector<const ExpeditionRow *> get_barriers_by_page(int page) const;
};
