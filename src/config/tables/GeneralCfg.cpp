/*
 * Loads the generals and two cost tables, one for levels and one for stars. The `fields` overloads
 * tie the keys of the files to the members of each row type. load() fills the maps that the
 * getters search, so it has to run before them.
 */
#include "config/tables/GeneralCfg.h"

template <class Fields> void fields(Fields &key, GeneralRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("monster_id", row.monster_id);
	key("spirit_id", row.spirit_id);
	key("active_spirit_need", row.active_spirit_need);
	key("star_lv_after_active", row.star_lv_after_active);
	key("color", row.color);
	key("career", row.career);
	key("base_attr_list", row.base_attr_list);
	key("active_skill", row.active_skill);
}

template <class Fields> void fields(Fields &key, GeneralUpgradeRow &row)
{
	key("target_lv", row.target_lv);
	key("exp_required", row.exp_required);
}

template <class Fields> void fields(Fields &key, GeneralUpstarRow &row)
{
	key("target_star", row.target_star);
	key("spirit_required", row.spirit_required);
	key("coin_required", row.coin_required);
}

void GeneralCfg::load()
{
	readMainFile("ini/base_general.ini");
	// These rows have no id member, so the map is keyed by the target level that
	// get_base_upgrade() looks up. The member pointer also tells readMap the row type.
	base_general_upgrade = readMap("ini/base_general_upgrade.ini", &GeneralUpgradeRow::target_lv);
	base_general_upstar = readMap("ini/base_general_upstar.ini", &GeneralUpstarRow::target_star);
}

std::vector<const GeneralRow *> GeneralCfg::get_all_base_generals() const
{
	return listRows(rows);
}

// Searches in order of id, so if generals share a spirit, the one with the lowest id is returned.
// The pointer refers to the row inside the table.
const GeneralRow *GeneralCfg::get_base_general_by_spirit_id(int goodsId) const
{
	for(auto &[id, general] : all())
		if(general.spirit_id == goodsId)
			return &general;
	return nullptr;
}
