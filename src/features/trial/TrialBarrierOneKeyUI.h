#pragma once
#include "ui/Screen.h"

// What it costs to sweep a trial for the rest of the day.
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
