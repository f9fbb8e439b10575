/*
 * Loads costs, chances and attributes for strengthening. Ordinary equipment and mount equipment
 * each have one table by goods id and one by step, whereas the career weapon has a single table by
 * weapon and step. Lookups return pointers into these maps.
 */
#include "config/tables/StrengthenCfg.h"
#include "config/GameCfg.h"
#include "engine/Runtime.h"

template <class Fields> void fields(Fields &key, StrengthenRow &row)
{
	key.rowId(row.goods_id);
	key("attr_list", row.attr_list);
}

template <class Fields> void fields(Fields &key, StrengthenCostRow &row)
{
	key.rowId(row.step);
	key("need_coin", row.need_coin);
}

template <class Fields> void fields(Fields &key, MountEquipCostRow &row)
{
	key.rowId(row.goods_id);
	key("consume_coin", row.consume_coin);
	key("consume_coin_if_fail", row.consume_coin_if_fail);
	key("consume_material", row.consume_material, parseRewardsForAllCareers);
	key("consume_material_if_fail", row.consume_material_if_fail, parseRewardsForAllCareers);
	key("base_return_material", row.base_return_material, parseRewardsForAllCareers);
}

template <class Fields> void fields(Fields &key, MountEquipStepRow &row)
{
	key.rowId(row.step);
	key("rate", row.rate);
	key("down_if_fail", row.down_if_fail);
	key("decompose_return_rate", row.decompose_return_rate);
}

template <class Fields> void fields(Fields &key, WeaponStrengthenRow &row)
{
	key.rowId(row.id);
	key("weapon_id", row.weapon_id);
	key("step", row.step);
	key("attr_list", row.attr_list);
	key("need_goods", row.need_goods);
	key("need_coin", row.need_coin);
}

void StrengthenCfg::load()
{
	// Returns before any file is read, so in these modes the lookups find no row and callers must
	// expect null.
	if(the<GameCfg>().serverMode || the<GameCfg>().sanity_mode())
		return;
	readMainFile("ini/base_strengthen.ini");
	strengthen_costs = readMap<StrengthenCostRow>("ini/base_strengthen_cost.ini");
	mountEquipCosts = readMap<MountEquipCostRow>("ini/base_mount_equip_strengthen_cost.ini");
	mountEquipSteps = readMap<MountEquipStepRow>("ini/base_mount_equip_strengthen.ini");
	// The key is the pair of weapon and step, not the row's own id, because callers ask for a
	// weapon at a certain step.
	weaponSteps = readMapWithKeys<WeaponStrengthenRow>("ini/base_weapon_strengthen.ini",
													   [](auto &row) { return std::pair(row.weapon_id, row.step); });
}
