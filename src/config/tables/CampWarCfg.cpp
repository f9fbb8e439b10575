/*
 * Loads the resource veins of the camp war, with the time to mine each one and its basic rewards.
 */
#include "config/tables/CampWarCfg.h"

template <class Fields> void fields(Fields &key, CampWarResourceRow &row)
{
	key.rowId(row.id);
	key("resource_type", row.resource_type);
	key("resource_size", row.resource_size);
	key("required_time", row.required_time);
	key("basic_rewards", row.basic_rewards);
}

void CampWarCfg::load()
{
	readMainFile("ini/base_campwar_resource.ini");
}
