/*
 * Loads the guard barriers with their scenes and first rewards, keyed by the row id, which
 * get_barrier() takes as the level.
 */
#include "config/tables/GuardBarrierCfg.h"

template <class Fields> void fields(Fields &key, GuardBarrierRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("scene_id", row.scene_id);
	key("image", row.image);
	key("first_passed_rewards", row.first_passed_rewards);
}

void GuardBarrierCfg::load()
{
	readMainFile("ini/base_guard_barrier.ini");
}
