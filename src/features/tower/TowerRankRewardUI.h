#pragma once
#include "ui/Screen.h"

// The rewards for the places in the tower's ranking.
class TowerRankRewardUI : public Screen<TowerRankRewardUI> {
public:
	static constexpr const char *NAME = "TowerRankRewardUI";

	void initUI() override;
};
