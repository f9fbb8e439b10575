#pragma once
#include "ui/Screen.h"

// Shows the price for sweeping a trial with all attempts that are left today, and starts the sweep.
class TrialBarrierOneKeyUI : public Screen<TrialBarrierOneKeyUI> {
public:
	static constexpr const char *NAME = "TrialBarrierOneKeyUI";

	explicit TrialBarrierOneKeyUI(int trial) : trial(trial) {}
	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	const int trial;
};
