#pragma once
#include "ui/RewardText.h"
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
	bool canClaim() const;
	void claim() const;
	RewardItems getRewards() const;

	const BarrierSeriesRow *const serie = nullptr; // null for the reward of a chapter
	const int chapter = 0, star = 0; // only set for the reward of a chapter
};
