#pragma once
#include "ui/Screen.h"

// The rewards for the ranking of the mirror duels.
class MirrorRankRewardUI : public Screen<MirrorRankRewardUI> {
public:
	static constexpr const char *NAME = "MirrorRankRewardUI";
	void initUI() override;
};
