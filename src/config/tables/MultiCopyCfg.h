#pragma once
#include "config/Table.h"

struct TeamBarrierRow {
	int id = 0;
	int image = 0; // figure of the boss
	std::string name = "0";
	int lv = 0, sweep_lv = 0; // role levels for a fight and for a sweep
	int hard_lv = 0; // 1 normal, 2 elite, 3 hero
	std::vector<RewardEntry> reward, first_reward;
};

// The team dungeons.
class MultiCopyCfg : public Table<TeamBarrierRow> {
public:
	using Group = std::vector<const TeamBarrierRow *>;

	void load() override;
	const TeamBarrierRow *get_barrier(int id) const { return get(id); }
	Group getAllBarrier() const; // sorted by id
	const std::vector<Group> &getAllGroup() const { return BarrierGroupList; } // barriers of the same level
	Group getMultiCopyBarriersByEquipSubtype(int part) const; // barriers that may give equipment for this part

private:
	std::vector<Group> BarrierGroupList;
};
