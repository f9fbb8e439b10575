#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct DATA_GUILD_BATTLE_CITY_ITEM;

// The list of cities, beginning with today's city. While no battle is open, GuildBattleLockedUI opens instead and shows
// the time until the next battle.
class GuildBattleEntry : public Screen<GuildBattleEntry> {
public:
	static constexpr const char *NAME = "GuildBattleEntry";
	static void showDlg();

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	List<DATA_GUILD_BATTLE_CITY_ITEM> *cityList = nullptr;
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
