#pragma once
#include "ui/Screen.h"

// What the places before the mirror earn.
class MirrorRankRewardUI : public Screen<MirrorRankRewardUI> {
public:
	static constexpr const char *NAME = "MirrorRankRewardUI";
	void initUI() override;
};
