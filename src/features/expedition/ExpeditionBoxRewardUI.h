/*
 * Keeps its own barrier number and rewards, so the open screen doesn't depend on later changes to
 * the controller's record.
 */
#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"

// The rewards from a barrier's box.
class ExpeditionBoxRewardUI : public Screen<ExpeditionBoxRewardUI> {
public:
	static constexpr const char *NAME = "ExpeditionBoxRewardUI";
	ExpeditionBoxRewardUI(int barrier, RewardItems rewards) : barrier(barrier), rewards(std::move(rewards)) {}

	void initUI() override;

private:
	const int barrier;
	const RewardItems rewards;
};
