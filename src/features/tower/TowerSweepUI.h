#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// Sweeps the floors won before, one after the other. No button opens this screen: TowerUI sweeps all floors at once.
class TowerSweepUI : public Screen<TowerSweepUI> {
public:
	static constexpr const char *NAME = "TowerSweepUI";

	void initUI() override;
	void refresh() override;

private:
	void showSweepState();
	void showCurrentFloor();
	void countDownToNextFloor();

	List<int> *sweptFloors = nullptr; // with their rewards, the latest first
};
