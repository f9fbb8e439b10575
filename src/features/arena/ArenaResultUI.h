#pragma once
#include "features/ladder/LadderResult.h"

// How a fight in the arena has ended: the winner stands on his rung of the ladder.
class ArenaResultUI : public Screen<ArenaResultUI, LadderResult> {
public:
	static constexpr const char *NAME = "ArenaResultUI";
	using Screen::Screen;
	void initUI() override;
};
