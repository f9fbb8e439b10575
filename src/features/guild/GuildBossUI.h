#pragma once
#include "ui/Screen.h"

class Gauge;

// The cave in which the guild's beast lives: how large it has grown, and the way to it.
class GuildBossUI : public Screen<GuildBossUI> {
public:
	static constexpr const char *NAME = "GuildBossUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showGrowth(int level, int exp, bool open);

	Gauge *growth = nullptr;
};
