#pragma once
#include "ui/Screen.h"

struct BarrierSeriesRow;

// What all stars of a series of barriers bring.
class DungeonRewardUI : public Screen<DungeonRewardUI> {
public:
	static constexpr const char *NAME = "DungeonRewardUI";

	explicit DungeonRewardUI(const BarrierSeriesRow &serie) : serie(serie) {}
	void initUI() override;

private:
	const BarrierSeriesRow &serie;
};
