/*
 * Loads the look and the lifetime of dropped items, one row for each type.
 */
#include "config/tables/DropItemTpltCfg.h"

template <class Fields> void fields(Fields &key, DropItemTpltRow &row)
{
	key.rowId(row.type);
	key("res_id", row.res_id);
	key("duration", row.duration);
	key("collect_res_id", row.collect_res_id);
}

void DropItemTpltCfg::load()
{
	readMainFile("ini/drop_item_tplt.ini");
}
