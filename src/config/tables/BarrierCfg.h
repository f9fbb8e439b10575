#pragma once
#include "config/Table.h"
#include <array>

struct DrawPrice {
	int currency = 1; // 1: gold, otherwise: coins
	int amount = 20;
};

// After a victory, the player can turn over four cards, one after another. These are the possible rewards of each card.
// The field `career` of these entries contains a weight: how likely the reward is compared with the others.
using DrawPools = std::array<std::vector<RewardEntry>, 4>;

struct BarrierRow {
	int id = 0;
	std::string name, desc;
	int chapter_id = 0, chapter_order = 0; // chapter_order counts from 1
	int enable_lv = 0; // hero level that opens the barrier
	int prev_barrier = 0; // the barrier that must be passed first; 0 for none
	int phy_strength = 0; // stamina cost
	int power = 0; // recommended combat power
	std::string entry_img, thumb; // names of two pictures: a half-length portrait, and a small picture
	bool boss_flag = false;
	int pass_condition = 0; // a BarrierPassCondition, 0 for none
	std::string pass_condition_desc;
	int time_limit = 0; // in seconds, for the condition eStrike
	std::vector<RewardEntry> reward, first_pass_reward, boss_reward;
	std::vector<RewardEntry> possible_reward; // rewards that the player sees before the fight
	DrawPools free_draw_reward, gold_draw_reward;
	DrawPrice gold_draw_need;
};

class BarrierCfg : public Table<BarrierRow> {
public:
	void load() override;
	std::map<int, const BarrierRow *> getBarriersInChapter(int chapterId) const; // by chapter_order
};
