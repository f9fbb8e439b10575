#pragma once
#include "config/Table.h"

struct GuildBattleCityRow {
	int level = 0;
	std::string city_name;
	int open_day = 0; // day of the week on which the city is fought for, 1 for Monday
	std::vector<RewardEntry> welfare; // rewards for members of the guild that owns the city
	std::vector<RewardEntry> final_winner_rewards, final_loser_rewards;
	// Additional reward for the guild's chief; only the first entry is used.
	std::vector<RewardEntry> chief_extra_welfare;
};

class GuildBattleCfg : public Table<GuildBattleCityRow> {
public:
	void load() override;
	const GuildBattleCityRow *get_conf(int cityLevel) const { return get(cityLevel); }
};
