#pragma once
#include "ui/Screen.h"

struct BarrierSeriesRow;

// The reward for all stars of a series of barriers, or for a number of stars in a chapter.
class DungeonRewardUI : public Screen<DungeonRewardUI> {
public:
	static constexpr const char *NAME = "DungeonRewardUI";

	explicit DungeonRewardUI(const BarrierSeriesRow &serie) : serie(&serie) {}
	DungeonRewardUI(int chapter, int star) : chapter(chapter), star(star) {}
	void initUI() override;

private:
	const BarrierSeriesRow *const serie = nullptr;
	const int chapter = 0, star = 0;
};
