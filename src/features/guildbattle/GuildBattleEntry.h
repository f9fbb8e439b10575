#pragma once
#include "ui/Screen.h"

// The cities on the road to the west, that of today first. While no guild may fight for any, a gate tells how long.
class GuildBattleEntry : public Screen<GuildBattleEntry> {
public:
	static constexpr const char *NAME = "GuildBattleEntry";
	static void showDlg();

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
};

class GuildBattleLockedUI : public Screen<GuildBattleLockedUI> {
public:
	static constexpr const char *NAME = "GuildBattleLockedUI";
	void initUI() override;
};

class GuildBattleIntroductionUI : public Screen<GuildBattleIntroductionUI> {
public:
	static constexpr const char *NAME = "GuildBattleIntroductionUI";
};
