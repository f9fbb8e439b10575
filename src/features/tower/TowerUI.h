#pragma once
#include "ui/Screen.h"

// The tower's screen in town. It shows the hero on the next floor to be won.
class TowerUI : public Screen<TowerUI> {
public:
	static constexpr const char *NAME = "TowerUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void finishAnimation() override;

private:
	void showRanking();
	void showFloors();
	void showFloorRewards();
	void showSweepState();
	void challengeNextFloor();
};
