/*
 * Loads the maps of the barriers and finds them by barrier: one by its order, the last one, or all
 * of them in sequence. The results point to rows of the loaded table and don't belong to the
 * caller.
 */
#include "config/tables/DungeonCfg.h"

template <class Fields> void fields(Fields &key, DungeonRow &row)
{
	key.rowId(row.id);
	key("barrier_id", row.barrier_id);
	key("barrier_order", row.barrier_order);
	key("scene_res_id", row.scene_res_id);
}

void DungeonCfg::load()
{
	readMainFile("ini/base_dungeon.ini");
}

const DungeonRow *DungeonCfg::getBaseDungeon(int barrierId, int order) const
{
	for(auto &[id, dungeon] : rows)
		if(dungeon.barrier_id == barrierId && dungeon.barrier_order == order)
			return &dungeon;
	return nullptr;
}

const DungeonRow *DungeonCfg::getLastDungeonsInBarrier(int barrierId) const
{
	// Relies on the sorting in getAllDungeonsInBarrier: with orders 1, 2 and 3, back() is the map
	// with order 3. A barrier without maps must be caught first, since back() on an empty vector
	// is undefined.
	const auto dungeons = getAllDungeonsInBarrier(barrierId);
	return dungeons.empty() ? nullptr : dungeons.back();
}

std::vector<const DungeonRow *> DungeonCfg::getAllDungeonsInBarrier(int barrierId) const
{
	auto list = findRowsByField(rows, &DungeonRow::barrier_id, barrierId);
	// The order of the ids needn't be the order of play.
	std::ranges::sort(list, {}, &DungeonRow::barrier_order);
	return list;
}
