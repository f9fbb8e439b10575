#include "config/tables/AbyssCfg.h"

static std::vector<AbyssScene> readScenes(const std::string &text)
{
	std::vector<AbyssScene> scenes;
	for(auto &pair : numberTuples(text, 2))
		scenes.push_back({pair[0], pair[1]});
	return scenes;
}

static AbyssTicket readTicket(const std::string &text)
{
	const auto numbers = digitRuns(text);
	return numbers.size() < 2 ? AbyssTicket{} : AbyssTicket{numbers[0], numbers[1]};
}

template <class Fields> void fields(Fields &key, AbyssSeriesRow &row)
{
	key.section(row.id);
	key("name", row.name);
	key("open_lv", row.open_lv);
	key("icon", row.icon);
}

template <class Fields> void fields(Fields &key, AbyssBarrierRow &row)
{
	key.section(row.id);
	key("name", row.name);
	key("serie_id", row.serie_id);
	key("difficulty", row.difficulty);
	key("open_lv", row.open_lv);
	key("scenes", row.scenes, readScenes);
	key("ticket", row.ticket, readTicket);
	key("dis_rewards", row.dis_rewards);
	key("icon", row.icon);
}

void AbyssCfg::load()
{
	read("ini/base_abyss_series.ini");
	barriers = readMap<AbyssBarrierRow>("ini/base_abyss_barrier.ini");
}

std::vector<const AbyssBarrierRow *> AbyssCfg::getBarriersFromSeriesID(int seriesId) const
{
	std::vector<const AbyssBarrierRow *> list;
	for(auto &[id, barrier] : barriers)
		if(barrier.serie_id == seriesId)
			list.push_back(&barrier);
	return list;
}

int AbyssCfg::getSceneByBarrier(int barrierId) const
{
	const AbyssBarrierRow *barrier = getBarrierByID(barrierId);
	return barrier && !barrier->scenes.empty() ? barrier->scenes[0].scene_res_id : 0;
}
