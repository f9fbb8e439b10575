#include "config/tables/AbyssCfg.h"

template <class Fields> void fields(Fields &key, AbyssSeriesRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("open_lv", row.open_lv);
	key("icon", row.icon);
}

template <class Fields> void fields(Fields &key, AbyssBarrierRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("serie_id", row.serie_id);
	key("difficulty", row.difficulty);
	key("open_lv", row.open_lv);
	key("scenes", row.scenes, parsePairs<AbyssScene>);
	key("ticket", row.ticket, parseFirstPair<AbyssTicket>);
	key("dis_rewards", row.dis_rewards);
	key("icon", row.icon);
}

void AbyssCfg::load()
{
	readMainFile("ini/base_abyss_series.ini");
	barriers = readMap<AbyssBarrierRow>("ini/base_abyss_barrier.ini");
}

std::vector<const AbyssBarrierRow *> AbyssCfg::getBarriersFromSeriesID(int seriesId) const
{
	return findRowsByField(barriers, &AbyssBarrierRow::serie_id, seriesId);
}

int AbyssCfg::getSceneByBarrier(int barrierId) const
{
	const AbyssBarrierRow *barrier = getBarrierByID(barrierId);
	return barrier && !barrier->scenes.empty() ? barrier->scenes[0].scene_res_id : 0;
}
