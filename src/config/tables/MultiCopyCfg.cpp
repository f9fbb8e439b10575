/*
 * Reads the team dungeons and sorts them into groups of equal level, whose pointers refer to the
 * rows of the table.
 */
#include "config/tables/MultiCopyCfg.h"
#include "config/tables/EquipRewards.h"

template <class Fields> void fields(Fields &key, TeamBarrierRow &row)
{
	key.rowId(row.id);
	key("image", row.image);
	key("name", row.name);
	key("lv", row.lv);
	key("sweep_lv", row.sweep_lv);
	key("hard_lv", row.hard_lv);
	key("reward", row.reward);
	key("first_reward", row.first_reward);
}

void MultiCopyCfg::load()
{
	readMainFile("ini/base_team_barrier.ini");
	// The old groups point to rows of the previous load, so they go before new ones are built.
	BarrierGroupList.clear();
	for(const TeamBarrierRow *barrier : getAllBarrier()) {
		// Reading the first element is fine because a new group gets its first barrier right after
		// it is inserted.
		const auto levelOf = [](const Group &group) { return group[0]->lv; };
		auto group = std::ranges::find(BarrierGroupList, barrier->lv, levelOf);
		// Groups keep the order in which their level first turns up: levels 30, 40, 30 give a
		// group of two and a group of one.
		if(group == BarrierGroupList.end())
			group = BarrierGroupList.insert(group, Group());
		group->push_back(barrier);
	}
}

MultiCopyCfg::Group MultiCopyCfg::getAllBarrier() const
{
	return listRows(rows);
}

MultiCopyCfg::Group MultiCopyCfg::getMultiCopyBarriersByEquipSubtype(int part) const
{
	Group list;
	for(auto &[id, barrier] : rows)
		if(containsEquipForPart(barrier.reward, part) || containsEquipForPart(barrier.first_reward, part))
			list.push_back(&barrier);
	return list;
}
