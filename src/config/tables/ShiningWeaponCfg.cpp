/*
 * Fills the table of weapon glow stars from its ini file, one ShiningWeaponRow per star.
 */
#include "config/tables/ShiningWeaponCfg.h"

template <class Fields> void fields(Fields &key, ShiningWeaponRow &row)
{
	key.rowId(row.id);
	key("attr_add", row.attr_add);
	key("success_rate", row.success_rate);
	key("consume", row.consume);
}

void ShiningWeaponCfg::load()
{
	readMainFile("ini/base_shining_weapon.ini");
}
