#pragma once
#include "ui/Screen.h"

// What the swept floors gave, in a basket.
class TowerRewardUI : public Screen<TowerRewardUI> {
public:
	static constexpr const char *NAME = "TowerRewardUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
};
