#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"

// What a draw brought, for who doesn't want to see it played.
class DrawRewardUI : public Screen<DrawRewardUI> {
public:
	static constexpr const char *NAME = "DrawRewardUI";
	DrawRewardUI(const RewardItems &prizes, bool single) : prizes(prizes), single(single) {}
	void initUI() override;

private:
	const RewardItems prizes;
	const bool single;
};
