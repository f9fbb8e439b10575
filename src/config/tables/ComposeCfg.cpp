/*
 * Loads the recipes for composing goods. They are keyed by material_id and not by the product,
 * although the product is the row's id.
 */
#include "config/tables/ComposeCfg.h"

template <class Fields> void fields(Fields &key, ComposeRow &row)
{
	key.rowId(row.target_id);
	key("material_id", row.material_id);
	key("required_num", row.required_num);
	key("currency_type", row.currency_type);
	key("currency_num", row.currency_num);
}

void ComposeCfg::load()
{
	readMainFile("ini/base_compose.ini", &ComposeRow::material_id);
}
