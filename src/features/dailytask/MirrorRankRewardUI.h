/*
 * Dialog with the rewards for ranks in the mirror's ranking.
 */
#pragma once
#include "ui/Screen.h"

class MirrorRankRewardUI : public Screen<MirrorRankRewardUI> {
public:
	static constexpr const char *NAME = "MirrorRankRewardUI";
	void initUI() override;
};
