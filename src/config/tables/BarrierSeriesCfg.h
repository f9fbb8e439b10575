#pragma once
#include "config/Table.h"

// A group of barriers with one entry on the chapter map.
struct BarrierSeriesRow {
	int id = 0;
	std::string name;
	int chapter_id = 0;
	std::vector<RewardEntry> reward; // reward for getting all stars in the series
	double entry_x = 0, entry_y = 0; // position of the entry on the chapter's page
	std::string entry_img; // picture of the entry: name of a frame, without ".png"
	std::vector<int> barrier_list;
};

class BarrierSeriesCfg : public Table<BarrierSeriesRow> {
public:
	void load() override;
	std::vector<const BarrierSeriesRow *> getSeriesInChapter(int chapterId) const; // sorted by id
	int getSerieByBarrierId(int barrierId) const; // returns 0 and logs an error if the barrier is in no series
};
