#pragma once
#include "ui/Screen.h"

// The tower in town, cut open: below the player the floor that he has taken, above him what has heard him coming.
class TowerUI : public Screen<TowerUI> {
public:
	static constexpr const char *NAME = "TowerUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void finishAnimation() override;

private:
	void listClimbers();
	void showFloors();
	void showGains();
	void showSweep();
	void challenge();
};
