#pragma once
#include "ui/Screen.h"

// Shows the price for sweeping the attempts that are left today in a trial, and starts that.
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
