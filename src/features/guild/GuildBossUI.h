#pragma once
#include "ui/Screen.h"

class Gauge;

// The screen of the guild's boss: its level, and the buttons to call it and to join the fight.
class GuildBossUI : public Screen<GuildBossUI> {
public:
	static constexpr const char *NAME = "GuildBossUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showBossExp(int level, int exp, bool isOpen);

	Gauge *expBar = nullptr;
};
