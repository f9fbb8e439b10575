#pragma once
#include "engine/Timers.h"
#include "ui/Screen.h"

// Shows the experience that the hero has gained by training, and updates it every second.
class TrainingUI : public Screen<TrainingUI> {
public:
	static constexpr const char *NAME = "TrainingUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void destroy(bool /*keepTextures*/) override { timer.stop(); }

private:
	void initData(int64_t initialSeconds, int64_t initialExp);
	void updateUI(); // called after the experience was claimed: counts from 0 again
	void tick();
	void showProgress();

	int64_t exp = 0, seconds = 0;
	int maxSeconds = 0, expPerSecond = 0;
	Timer timer;
};
