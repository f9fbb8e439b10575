#pragma once
#include "config/Table.h"
#include <array>

struct DrawPrice {
	int currency = 1; // 1: gold, else coins
	int amount = 20;
};

// The possible rewards of the four cards in a row after a victory. The fourth number of an entry is its weight, not a
// career.
using DrawPools = std::array<std::vector<RewardEntry>, 4>;

struct BarrierRow {
	int id = 0;
	std::string name, desc;
	int chapter_id = 0, chapter_order = 0; // from 1 on
	int enable_lv = 0; // role level
	int prev_barrier = 0; // the barrier that must be passed first; 0 for none
	int phy_strength = 0; // stamina cost
	int power = 0; // recommended power
	std::string entry_img, thumb; // pictures: half figure and thumbnail
	bool boss_flag = false;
	int pass_condition = 0; // BarrierPassCondition, 0: none
	std::string pass_condition_desc;
	int time_limit = 0; // seconds, for eStrike
	std::vector<RewardEntry> reward, first_pass_reward, boss_reward;
	std::vector<RewardEntry> possible_reward; // shown before the fight
	DrawPools free_draw_reward, gold_draw_reward;
	DrawPrice gold_draw_need;
};

class BarrierCfg : public Table<BarrierRow> {
public:
	void load() override;
	std::map<int, const BarrierRow *> getBarriersInChapter(int chapterId) const; // by `chapter_order`
};
