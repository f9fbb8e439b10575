#pragma once
#include "ui/Screen.h"

struct DATA_ARENA_ADMIRE_INFO;

// The best of the arena, each in a shrine. The player may burn incense for one of them a day, and both gain by it.
class ArenaWorship : public Screen<ArenaWorship> {
public:
	static constexpr const char *NAME = "ArenaWorship";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showShrine(int slot, const DATA_ARENA_ADMIRE_INFO *who);
	void showThanks();

	std::string offer; // what the buttons say as long as he may
};
