#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"

// The prizes of a draw, for players who skip the animation.
class DrawRewardUI : public Screen<DrawRewardUI> {
public:
	static constexpr const char *NAME = "DrawRewardUI";
	DrawRewardUI(const RewardItems &prizes, bool isSingle) : prizes(prizes), isSingle(isSingle) {}
	void initUI() override;

private:
	const RewardItems prizes;
	const bool isSingle;
};
