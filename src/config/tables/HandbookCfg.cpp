/*
 * Loads the three lists of the handbook, about power, levels and resources. The power list is the
 * main table, and the others are separate maps with their own row types, so the same id can occur
 * in each list.
 */
#include "config/tables/HandbookCfg.h"
#include "core/Texts.h"

template <class Fields> void fields(Fields &key, HandbookPowerRow &row)
{
	key.rowId(row.id);
	key("function_name", row.function_name);
	key("function_id", row.function_id);
	// Only this description passes through unescapeLineBreaks; those of the level and resource
	// lists are stored without that step.
	key("desc", row.desc, unescapeLineBreaks);
	key("factor", row.factor);
	key("params", row.params);
}

template <class Fields> void fields(Fields &key, HandbookLevelRow &row)
{
	key.rowId(row.id);
	key("function_name", row.function_name);
	key("function_icon", row.function_icon);
	key("function_id", row.function_id);
	key("desc", row.desc);
	key("params", row.params);
}

template <class Fields> void fields(Fields &key, HandbookResRow &row)
{
	key.rowId(row.id);
	key("res_name", row.res_name);
	key("res_type", row.res_type);
	key("desc", row.desc);
}

void HandbookCfg::load()
{
	readMainFile("ini/base_handbook_power.ini");
	levelCfg = readMap<HandbookLevelRow>("ini/base_handbook_level.ini");
	resCfg = readMap<HandbookResRow>("ini/base_handbook_res.ini");
}
