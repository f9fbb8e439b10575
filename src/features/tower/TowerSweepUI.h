#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// Somebody sweeps the floors that the player has taken, one after the other. Nothing opens it yet: the tower's own
// screen sweeps at once.
class TowerSweepUI : public Screen<TowerSweepUI> {
public:
	static constexpr const char *NAME = "TowerSweepUI";

	void initUI() override;
	void refresh() override;

private:
	struct Result {
		int floor = 0;
	};
	void showFloor();
	void showWay(bool sweeps);
	void floorSwept();

	std::vector<Result> results; // the latest first
	List<Result> *list = nullptr;
};
