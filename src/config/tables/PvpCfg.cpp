/*
 * Reads the duel positions with the position's level as key, which get_position relies on.
 */
#include "config/tables/PvpCfg.h"

template <class Fields> void fields(Fields &key, PvpPositionRow &row)
{
	key.rowId(row.level);
	key("name", row.name);
	key("exp_limit", row.exp_limit);
	key("base_exp", row.base_exp);
	key("upgrade_rewards", row.upgrade_rewards);
}

void PvpCfg::load()
{
	readMainFile("ini/base_pvp_position.ini");
}
