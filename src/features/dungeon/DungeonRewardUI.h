#pragma once
#include "ui/Screen.h"

struct BarrierSeriesRow;

// What all stars of a series of barriers bring, or a number of a chapter's.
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
