#pragma once
#include "engine/Timers.h"
#include "ui/Screen.h"

// Counts what the training brings while the player looks on.
class TrainingUI : public Screen<TrainingUI> {
public:
	static constexpr const char *NAME = "TrainingUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void destroy(bool) override { timer.stop(); }

private:
	void initData(int64_t fromSeconds, int64_t fromExp);
	void updateUI(); // it was claimed: from the start again
	void tick();
	void showCount();

	int64_t exp = 0, seconds = 0;
	int cap = 0, rate = 0;
	Timer timer;
};
