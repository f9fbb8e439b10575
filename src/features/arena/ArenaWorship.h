#pragma once
#include "ui/Screen.h"

struct DATA_ARENA_ADMIRE_INFO;

// The best three of the arena, each in a shrine. Once a day the player may worship one of them, which rewards both.
class ArenaWorship : public Screen<ArenaWorship> {
public:
	static constexpr const char *NAME = "ArenaWorship";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showShrine(int slot, const DATA_ARENA_ADMIRE_INFO *player);
	void showWorshipRewards();

	std::string worshipText; // the buttons' text while the player may still worship
};
