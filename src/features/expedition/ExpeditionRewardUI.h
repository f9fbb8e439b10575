#pragma once
#include "ui/Screen.h"

// The random rewards of a barrier's box. The box contains one of them, in addition to the fixed rewards.
class ExpeditionRewardUI : public Screen<ExpeditionRewardUI> {
public:
	static constexpr const char *NAME = "ExpeditionRewardUI";
	explicit ExpeditionRewardUI(int barrier) : barrier(barrier) {}

	void initUI() override;

private:
	const int barrier;
};
