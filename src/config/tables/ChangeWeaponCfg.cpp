/*
 * Loads the weapons that can be picked up in battle, each with its skill, durability and overrides
 * for the dropped item.
 */
#include "config/tables/ChangeWeaponCfg.h"

template <class Fields> void fields(Fields &key, ChangeWeaponRow &row)
{
	key.rowId(row.id);
	key("skill_id", row.skillId);
	key("durability", row.durability);
	key("dropItemResOverride", row.dropItemResOverride);
	key("dropItemDurationOverride", row.dropItemDurationOverride);
}

void ChangeWeaponCfg::load()
{
	readMainFile("ini/change_weapon.ini");
}
