/*
 * Loads the barriers of the expedition from an ini file and answers questions about the map pages
 * that show them by scanning the loaded rows.
 */
#include "config/tables/ExpeditionCfg.h"

template <class Fields> void fields(Fields &key, ExpeditionRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("page", row.page);
	key("entry_x", row.entry_x);
	key("entry_y", row.entry_y);
	key("entry_img", row.entry_img);
	key("mons", row.mons);
	key("scene_id", row.scene_id);
	key("reward", row.reward);
	key("first_pass_reward", row.first_pass_reward);
}

void ExpeditionCfg::load()
{
	readMainFile("ini/base_expedition_barrier.ini");
}

// Takes the highest page number, not the count of different pages: barriers on pages 1, 1 and 3
// give 3. An empty table gives 0.
int ExpeditionCfg::get_total_page() const
{
	int last = 0;
	for(auto &[id, barrier] : rows)
		last = std::max(last, barrier.page);
	return last;
}

std::vector<const ExpeditionRow *> ExpeditionCfg::get_barriers_by_page(int page) const
{
	return findRowsByField(rows, &ExpeditionRow::page, page);
}
