/*
 * Reads the game modes and picks out those of one type, as pointers into the table's own rows.
 */
#include "config/tables/PlayingMethodCfg.h"

static std::vector<int> readTimes(const std::string &text)
{
	// A single 0 stands for no opening times, so the mode counts as open all day instead of
	// opening at midnight.
	return text == "0" ? std::vector<int>() : parseIntegers(text);
}

template <class Fields> void fields(Fields &key, PlayingMethodRow &row)
{
	key.rowId(row.id);
	key("type", row.type);
	key("act_id", row.act_id);
	key("act_time", row.act_time);
	key("desc", row.desc);
	key("rewards", row.rewards);
	key("need_level", row.need_level);
	key("time_table", row.time_table, readTimes);
}

void PlayingMethodCfg::load()
{
	// Rows are keyed by the function they open, not by their id, which getItemsOfType passes on to
	// its result.
	readMainFile("ini/base_playingmethod.ini", &PlayingMethodRow::act_id);
}

std::map<int, const PlayingMethodRow *> PlayingMethodCfg::getItemsOfType(int type) const
{
	std::map<int, const PlayingMethodRow *> items;
	for(auto &[act, row] : rows)
		if(row.type == type)
			items[act] = &row;
	return items;
}
