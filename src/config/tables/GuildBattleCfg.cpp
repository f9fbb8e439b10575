/*
 * Loads the cities of the guild battle with their rewards. The row id is stored as the city level,
 * so get_conf() finds a city by its level.
 */
#include "config/tables/GuildBattleCfg.h"

template <class Fields> void fields(Fields &key, GuildBattleCityRow &row)
{
	key.rowId(row.level);
	key("city_name", row.city_name);
	key("open_day", row.open_day);
	key("welfare", row.welfare);
	key("final_winner_rewards", row.final_winner_rewards);
	key("final_loser_rewards", row.final_loser_rewards);
	key("chief_extra_welfare", row.chief_extra_welfare);
}

void GuildBattleCfg::load()
{
	readMainFile("ini/base_guild_battle_conf.ini");
}
