#include "config/tables/AttFormCfg.h"

template <class Fields> void fields(Fields &key, AttFormRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("attr_type", row.attr_type);
	key("enable_lv", row.enable_lv);
}

template <class Fields> void fields(Fields &key, AttFormStepRow &row)
{
	key.rowId(row.id);
	key("form", row.form_id);
	key("lv", row.lv);
	key("pos", row.pos);
	key("enable_lv", row.enable_lv);
	key("attr_add", row.attr_add);
	key("strategy", row.strategy);
	key("coin", row.coin);
	key("gold", row.gold);
	key("upgrade_rate", row.upgrade_rate);
}

void AttFormCfg::load()
{
	readMainFile("ini/base_attform.ini");
	steps = readMapWithKeys<AttFormStepRow>("ini/base_attform_attack.ini",
											[](auto &row) { return std::tuple(row.form_id, row.lv, row.pos); });
}
