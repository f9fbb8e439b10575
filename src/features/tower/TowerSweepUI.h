#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// Sweeps the floors won before, one after the other. Nothing opens this screen yet: TowerUI sweeps all floors at once.
class TowerSweepUI : public Screen<TowerSweepUI> {
public:
	static constexpr const char *NAME = "TowerSweepUI";

	void initUI() override;
	void refresh() override;

private:
	struct Result {
		int floor = 0;
	};
	void showCurrentFloor();
	void showSweepState(bool isSweeping);
	void onFloorSwept();

	std::vector<Result> results; // swept floors, the latest first
	List<Result> *list = nullptr;
};
