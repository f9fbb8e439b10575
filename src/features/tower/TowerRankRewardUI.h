#pragma once
#include "ui/Screen.h"

class TowerRankRewardUI : public Screen<TowerRankRewardUI> {
public:
	static constexpr const char *NAME = "TowerRankRewardUI";

	void initUI() override;
};
