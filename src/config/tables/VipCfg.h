#pragma once
#include "config/Table.h"

// The benefits of a VIP level.
struct VipRow {
	int level = 0;
	int vip_value = 0;
	std::vector<RewardEntry> rewards;
	// Number of reward cards that the player can draw after a barrier: free ones, and for gold.
	int free_barrier_draw_times = 0, gold_barrier_draw_times = 0;
	int exercise_acc_seconds = 0; // longest time for which offline training collects experience
	int arena_free_fight_times = 0, arena_buy_fight_times = 0;
	int daily_task_dice_limit_num = 0, daily_task_dice_buy_limit_num = 0;
	int guard_dungeon_buy_times = 0;
	int buy_ps_times = 0, ps_limit = 0;
	int military_token_limit = 0, military_token_buy_times = 0;
	int reset_tower_barrier = 0;
	int guild_donate_gold_times = 0;
};

class VipCfg : public Table<VipRow> {
public:
	void load() override;
};
