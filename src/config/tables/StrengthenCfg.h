#pragma once
#include "config/Table.h"

struct StrengthenRow {
	int goods_id = 0;
	std::vector<AttrValue> attr_list; // what each step adds to the attributes, in hundredths of a point
};

struct StrengthenCostRow {
	int step = 0;
	int need_coin = 0; // price of the next step
};

struct MountEquipCostRow {
	int goods_id = 0;
	int consume_coin = 0, consume_coin_if_fail = 0;
	std::vector<RewardEntry> consume_material, consume_material_if_fail;
	// Material that the player gets back for decomposing the equipment, multiplied by decompose_return_rate.
	std::vector<RewardEntry> base_return_material;
};

struct MountEquipStepRow {
	int step = 0;
	double rate = 0; // chance of success in percent
	int down_if_fail = 0;
	double decompose_return_rate = 0; // percent
};

struct WeaponStrengthenRow {
	int id = 0;
	int weapon_id = 0, step = 0;
	std::vector<AttrValue> attr_list; // attributes at this step
	std::vector<GoodsNum> need_goods; // goods needed for the next step
	int need_coin = 0;
};

// The design tables for strengthening equipment, mount equipment and the career weapon. Empty on a battle server and in
// sanity runs.
class StrengthenCfg : public Table<StrengthenRow> {
public:
	void load() override;
	const StrengthenRow *get_base_strengthen(int goodsId) const { return findRow(rows, goodsId); }
	const StrengthenCostRow *get_base_strengthen_cost(int step) const { return findRow(strengthen_costs, step); }

	const WeaponStrengthenRow *get(int weaponId, int step) const { return findRow(weaponSteps, {weaponId, step}); }

	const MountEquipStepRow *getMountEquipStrengthenCfgByStep(int step) const { return findRow(mountEquipSteps, step); }
	int getMountEquipStrengthenCfgMaxStep() const { return countKeysUntilGap(mountEquipSteps); }
	const MountEquipCostRow *getMountEquipStrengthenCostCfg(int goodsId) const
	{
		return findRow(mountEquipCosts, goodsId);
	}

private:
	std::map<int, StrengthenCostRow> strengthen_costs;
	std::map<std::pair<int, int>, WeaponStrengthenRow> weaponSteps; // by weapon and step
	std::map<int, MountEquipCostRow> mountEquipCosts;
	std::map<int, MountEquipStepRow> mountEquipSteps;
};
