#pragma once
#include "config/Table.h"

struct Team3v3PositionRow {
	int level = 0; // from 1 on
	std::string name;
	int exp_limit = 0; // points needed to reach the next position
	std::vector<RewardEntry> weekly_rewards;
	std::string badge_name = "0";
	std::string badge_res = "0"; // picture of the badge: name of a frame, without ".png"
};

class Team3v3Cfg : public Table<Team3v3PositionRow> {
public:
	void load() override;
	const Team3v3PositionRow *get_position(int level) const { return get(level); }
	const std::map<int, Team3v3PositionRow> &getAllPositions() const { return rows; }
};
