/*
 * Loads the demons with their monsters and rewards. The rewards for contribution points belong to
 * no single demon, so they are kept in a second map with its own getter.
 */
#include "config/tables/DemonCfg.h"

template <class Fields> void fields(Fields &key, DemonRow &row)
{
	key.rowId(row.id);
	key("monster_id", row.monster_id);
	key("color", row.color);
	key("rewards", row.rewards);
}

template <class Fields> void fields(Fields &key, DemonContributionRow &row)
{
	key.rowId(row.id);
	key("contribution", row.contribution);
	key("rewards", row.rewards);
}

void DemonCfg::load()
{
	readMainFile("ini/base_demon.ini");
	contribution_rewards = readMap<DemonContributionRow>("ini/base_demon_contribution_rewards.ini");
}
