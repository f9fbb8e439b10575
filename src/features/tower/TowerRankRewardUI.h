#pragma once
#include "ui/Screen.h"

// The rewards for the highest ranks in the tower.
class TowerRankRewardUI : public Screen<TowerRankRewardUI> {
public:
	static constexpr const char *NAME = "TowerRankRewardUI";

	void initUI() override;
};
