#pragma once
#include "ui/Screen.h"

// The contents of one of a chapter's star boxes.
class DungeonStarRewardUI : public Screen<DungeonStarRewardUI> {
public:
	static constexpr const char *NAME = "DungeonStarRewardUI";

	DungeonStarRewardUI(int chapter, int star) : chapter(chapter), star(star) {}
	void initUI() override;

private:
	const int chapter, star;
};
