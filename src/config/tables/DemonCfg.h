#pragma once
#include "config/Table.h"

struct DemonRow {
	int id = 0;
	int monster_id = 0;
	int color = 0; // number N of the background image images/demonColors/demon_color_N.jpg
	std::vector<RewardEntry> rewards;
};

struct DemonContributionRow {
	int id = 0;
	int contribution = 0; // contribution points needed for the reward
	std::vector<RewardEntry> rewards;
};

class DemonCfg : public Table<DemonRow> {
public:
	void load() override;
	const std::map<int, DemonContributionRow> &get_contribution_rewards() const { return contribution_rewards; }

private:
	std::map<int, DemonContributionRow> contribution_rewards;
};
