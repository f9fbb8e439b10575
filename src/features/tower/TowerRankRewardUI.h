#pragma once
#include "ui/Screen.h"

// What each place in the tower's ranking earns.
class TowerRankRewardUI : public Screen<TowerRankRewardUI> {
public:
	static constexpr const char *NAME = "TowerRankRewardUI";

	void initUI() override;
};
