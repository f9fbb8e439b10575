/*
 * Reads the position table from its ini file into rows keyed by level, binding each column to a
 * field.
 */
#include "config/tables/Team3v3Cfg.h"

template <class Fields> void fields(Fields &key, Team3v3PositionRow &row)
{
	key.rowId(row.level);
	key("name", row.name);
	key("exp_limit", row.exp_limit);
	key("weekly_rewards", row.weekly_rewards);
	key("badge_name", row.badge_name);
	key("badge_res", row.badge_res);
}

void Team3v3Cfg::load()
{
	readMainFile("ini/base_3v3_position.ini");
}
