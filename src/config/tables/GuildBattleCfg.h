#pragma once
#include "config/Table.h"

struct GuildBattleCityRow {
	int level = 0;
	std::string city_name;
	int open_day = 0; // of the week, 1 for Monday
	std::vector<RewardEntry> welfare; // of the guild that owns it
	std::vector<RewardEntry> final_winner_rewards, final_loser_rewards;
	std::vector<RewardEntry> chief_extra_welfare; // the first counts
};

class GuildBattleCfg : public Table<GuildBattleCityRow> {
public:
	void load() override;
	const GuildBattleCityRow *get_conf(int cityLevel) const { return get(cityLevel); }
};
