#pragma once
#include "features/ladder/LadderResult.h"

// The result of a fight in the arena, with the hero's new rank.
class ArenaResultUI : public Screen<ArenaResultUI, LadderResult> {
public:
	static constexpr const char *NAME = "ArenaResultUI";
	using Screen::Screen;
	void initUI() override;
};
