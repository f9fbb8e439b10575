/*
 * Loads the experience needed to complete each level, keyed by that level.
 */
#include "config/tables/ExpCfg.h"

template <class Fields> void fields(Fields &key, ExpRow &row)
{
	key.rowId(row.lv);
	key("exp", row.exp);
}

void ExpCfg::load()
{
	readMainFile("ini/base_exp.ini");
}
