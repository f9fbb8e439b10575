/*
 * Fills the title rows from one ini file, binding each column to a field of the row.
 */
#include "config/tables/TitleCfg.h"

template <class Fields> void fields(Fields &key, TitleRow &row)
{
	key.rowId(row.id);
	key("res_id", row.res_id);
	key("name", row.name);
	key("desc", row.desc);
	key("duration", row.duration);
	key("level", row.level);
	key("attr_list", row.attr_list);
}

void TitleCfg::load()
{
	readMainFile("ini/base_title.ini");
}
