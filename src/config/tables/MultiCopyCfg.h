#pragma once
#include "config/Table.h"

struct TeamBarrierRow {
	int id = 0;
	int image = 0; // number of the picture of the boss
	std::string name = "0";
	int lv = 0, sweep_lv = 0; // hero levels that open the dungeon and its sweep
	int hard_lv = 0; // difficulty: 1 normal, 2 elite, 3 hero
	std::vector<RewardEntry> reward, first_reward;
};

// The team dungeons.
class MultiCopyCfg : public Table<TeamBarrierRow> {
public:
	using Group = std::vector<const TeamBarrierRow *>;

	void load() override;
	const TeamBarrierRow *get_barrier(int id) const { return get(id); }
	Group getAllBarrier() const; // sorted by id
	// Groups of barriers with the same `lv`.
	const std::vector<Group> &getAllGroup() const { return BarrierGroupList; }
	// Barriers whose rewards can contain equipment for this part of the body.
	Group getMultiCopyBarriersByEquipSubtype(int part) const;

private:
	std::vector<Group> BarrierGroupList;
};
