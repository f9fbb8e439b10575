/*
 * Reads the names and opening levels of the game functions, by row id.
 */
#include "config/tables/OpenFunctionCfg.h"

template <class Fields> void fields(Fields &key, OpenFunctionRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("open_lv", row.open_lv);
}

void OpenFunctionCfg::load()
{
	readMainFile("ini/base_function.ini");
}
