#pragma once
#include "config/Table.h"

// One map of a barrier. The player fights through the dungeons of a barrier one after another.
struct DungeonRow {
	int id = 0;
	int barrier_id = 0, barrier_order = 0; // barrier_order counts from 1
	int scene_res_id = 0;
};

class DungeonCfg : public Table<DungeonRow> {
public:
	void load() override;
	const DungeonRow *getBaseDungeon(int barrierId, int order) const;
	const DungeonRow *getLastDungeonsInBarrier(int barrierId) const;
	std::vector<const DungeonRow *> getAllDungeonsInBarrier(int barrierId) const; // sorted by barrier_order
};
