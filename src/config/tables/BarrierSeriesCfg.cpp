/*
 * Fills the table of barrier series from its ini file and answers two lookups on the loaded rows:
 * the series of a chapter, and the series that lists a given barrier. Both search `rows`, so
 * load() has to run first.
 */
#include "config/tables/BarrierSeriesCfg.h"
#include "core/Log.h"

template <class Fields> void fields(Fields &key, BarrierSeriesRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("chapter_id", row.chapter_id);
	key("reward", row.reward);
	key("entry_x", row.entry_x);
	key("entry_y", row.entry_y);
	key("entry_img", row.entry_img);
	key("barrier_list", row.barrier_list);
}

void BarrierSeriesCfg::load()
{
	readMainFile("ini/base_barrier_series.ini");
}

std::vector<const BarrierSeriesRow *> BarrierSeriesCfg::getSeriesInChapter(int chapterId) const
{
	return findRowsByField(rows, &BarrierSeriesRow::chapter_id, chapterId);
}

int BarrierSeriesCfg::getSerieByBarrierId(int barrierId) const
{
	// A BarrierRow holds no series id, so this scans the lists. If two series name the same
	// barrier, the one with the lower id wins.
	for(auto &[id, series] : rows)
		if(std::ranges::find(series.barrier_list, barrierId) != series.barrier_list.end())
			return id;
	ccerr("[BarrierSerie]: Can't find serie for barrier %d", barrierId);
	return 0;
}
