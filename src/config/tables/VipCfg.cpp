/*
 * Reads the benefits of the VIP levels from one ini file into rows keyed by level. The values are
 * taken over column by column, and no column affects how another is read. A new benefit needs a
 * field in the row and a line here with its column name.
 */
#include "config/tables/VipCfg.h"

template <class Fields> void fields(Fields &key, VipRow &row)
{
	key.rowId(row.level);
	key("vip_value", row.vip_value);
	key("rewards", row.rewards);
	key("free_barrier_draw_times", row.free_barrier_draw_times);
	key("gold_barrier_draw_times", row.gold_barrier_draw_times);
	key("exercise_acc_seconds", row.exercise_acc_seconds);
	key("arena_free_fight_times", row.arena_free_fight_times);
	key("arena_buy_fight_times", row.arena_buy_fight_times);
	key("daily_task_dice_limit_num", row.daily_task_dice_limit_num);
	key("daily_task_dice_buy_limit_num", row.daily_task_dice_buy_limit_num);
	key("guard_dungeon_buy_times", row.guard_dungeon_buy_times);
	key("buy_ps_times", row.buy_ps_times);
	key("ps_limit", row.ps_limit);
	key("military_token_limit", row.military_token_limit);
	key("military_token_buy_times", row.military_token_buy_times);
	key("reset_tower_barrier", row.reset_tower_barrier);
	key("guild_donate_gold_times", row.guild_donate_gold_times);
}

void VipCfg::load()
{
	readMainFile("ini/base_vip.ini");
}
