#pragma once
#include "ui/Screen.h"

// What may lie in a barrier's box, besides what is sure: one of these.
class ExpeditionRewardUI : public Screen<ExpeditionRewardUI> {
public:
	static constexpr const char *NAME = "ExpeditionRewardUI";
	explicit ExpeditionRewardUI(int barrier) : barrier(barrier) {}

	void initUI() override;

private:
	const int barrier;
};
