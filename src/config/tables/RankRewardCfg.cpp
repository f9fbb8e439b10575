/*
 * Fills the rank rewards from whichever file the derived class named in its constructor.
 */
#include "config/tables/RankRewardCfg.h"

template <class Fields> void fields(Fields &key, RankRewardRow &row)
{
	key.section(row.id);
	key("start_rank", row.start_rank);
	key("end_rank", row.end_rank);
	key("rewards", row.rewards);
}

void RankRewardCfg::load()
{
	read(file);
}
