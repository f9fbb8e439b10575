#pragma once
#include "net/ObjId.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct DATA_GUILD_BATTLE_GUILD_ITEM;
struct GuildBattleCityRow;
struct RewardItems;

void showRankedGuild(Layout &layout, int rank, ObjId guildId, const std::string &name);
void showCityPicture(Node &parent, int cityLevel, float scale = 1); // centred on the node

// One city, its owner, and the guilds that want it. On the day of the battle for this city, an officer registers the
// guild here, and members enter the battle.
class GuildBattleCityDetailUI : public Screen<GuildBattleCityDetailUI> {
public:
	static constexpr const char *NAME = "GuildBattleCityDetailUI";
	explicit GuildBattleCityDetailUI(int cityLevel) : cityLevel(cityLevel) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void askToApply() const;
	void updateButtons();

	const int cityLevel;
	List<DATA_GUILD_BATTLE_GUILD_ITEM> *guilds = nullptr;
};

// The rewards for the battle for a city, and those for the guild that holds it.
class GuildBattleRewardUI : public Screen<GuildBattleRewardUI> {
public:
	static constexpr const char *NAME = "GuildBattleRewardUI";
	explicit GuildBattleRewardUI(const GuildBattleCityRow &city) : city(city) {}
	void initUI() override;

private:
	void showRewards(const char *nodeName, const RewardItems &rewards);

	const GuildBattleCityRow &city;
};
