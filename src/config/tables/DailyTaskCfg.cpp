/*
 * Loads the four tables of the daily board game: the cells of the board as the main table, and
 * cities, divination results and rank rewards as separate maps behind getters. A cell that stands
 * for a city holds only its id, which getRichCityCfgById resolves later.
 */
#include "config/tables/DailyTaskCfg.h"

template <class Fields> void fields(Fields &key, RichCellRow &row)
{
	key.rowId(row.id);
	key("type", row.type);
	key("other_data", row.other_data);
}

template <class Fields> void fields(Fields &key, RichCityRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("pass_money", row.pass_money);
	key("guild_contribute", row.guild_contribute);
	key("pass_money_limit", row.pass_money_limit);
}

template <class Fields> void fields(Fields &key, RichDivineRow &row)
{
	key.rowId(row.id);
	key("event", row.event);
}

void DailyTaskCfg::load()
{
	readMainFile("ini/base_rich_cell.ini");
	cities = readMap<RichCityRow>("ini/base_rich_city.ini");
	divines = readMap<RichDivineRow>("ini/base_rich_divine.ini");
	mirrorRewards = readMap<RankRewardRow>("ini/base_mirror_rank_reward.ini");
}
