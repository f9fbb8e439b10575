/*
 * Loads the recommendations after a defeat and picks the row whose range contains the hero's
 * level.
 */
#include "config/tables/DungeonFailCfg.h"

template <class Fields> void fields(Fields &key, DungeonFailRow &row)
{
	key.rowId(row.id);
	key("min_lv", row.min_lv);
	key("max_lv", row.max_lv);
	key("recommend_id", row.recommend_id);
	key("function_ids", row.function_ids);
}

void DungeonFailCfg::load()
{
	readMainFile("ini/base_dungeon_fail_recommend.ini");
}

const DungeonFailRow *DungeonFailCfg::getDungeonFailRecommend(int level) const
{
	// A row for levels 10 to 19 fits level 19 but not 20. If ranges overlap, the row with the
	// lowest id wins.
	for(auto &[id, row] : rows)
		if(row.min_lv <= level && level <= row.max_lv)
			return &row;
	return nullptr;
}
