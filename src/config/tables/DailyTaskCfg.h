#pragma once
#include "config/tables/RankRewards.h"

struct RichCellRow {
	int id = 0; // position of the cell on the board, from 1
	int type = 0; // a CellType
	int other_data = 0; // number of the box, or id of the city, depending on the type
};

struct RichCityRow {
	int id = 0;
	std::string name;
	int pass_money = 0, guild_contribute = 0;
	int pass_money_limit = 0;
};

struct RichDivineRow {
	int id = 0; // the result of the divination
	std::string event;
};

// The design tables of the daily board game.
class DailyTaskCfg : public Table<RichCellRow> {
public:
	void load() override;
	const std::map<int, RichCellRow> &getRichCellCfg() const { return rows; }
	const RichCityRow *getRichCityCfgById(int id) const { return findRow(cities, id); }
	const RichDivineRow *getRichDivineCfgById(int result) const { return findRow(divines, result); }
	const std::map<int, RankRewardRow> &getRankReward() const { return mirrorRewards; }

private:
	std::map<int, RichCityRow> cities;
	std::map<int, RichDivineRow> divines;
	std::map<int, RankRewardRow> mirrorRewards;
};
