#pragma once
#include "ui/Screen.h"

// The rewards of the swept floors, to be claimed here.
class TowerRewardUI : public Screen<TowerRewardUI> {
public:
	static constexpr const char *NAME = "TowerRewardUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
};
