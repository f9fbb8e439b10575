#include "config/tables/BarrierCfg.h"

template <class Fields> void fields(Fields &key, BarrierRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("desc", row.desc);
	key("chapter_id", row.chapter_id);
	key("chapter_order", row.chapter_order);
	key("enable_lv", row.enable_lv);
	key("prev_barrier", row.prev_barrier);
	key("phy_strength", row.phy_strength);
	key("power", row.power);
	key("entry_img", row.entry_img);
	key("thumb", row.thumb);
	key("boss_flag", row.boss_flag);
	key("pass_condition", row.pass_condition);
	key("pass_condition_desc", row.pass_condition_desc);
	key("time_limit", row.time_limit);
	key("reward", row.reward);
	key("first_pass_reward", row.first_pass_reward);
	key("boss_reward", row.boss_reward);
	key("possible_reward", row.possible_reward);
	key("free_draw_reward_1", row.free_draw_reward[0]);
	key("free_draw_reward_2", row.free_draw_reward[1]);
	key("free_draw_reward_3", row.free_draw_reward[2]);
	key("free_draw_reward_4", row.free_draw_reward[3]);
	key("gold_draw_reward_1", row.gold_draw_reward[0]);
	key("gold_draw_reward_2", row.gold_draw_reward[1]);
	key("gold_draw_reward_3", row.gold_draw_reward[2]);
	key("gold_draw_reward_4", row.gold_draw_reward[3]);
	key("gold_draw_need", row.gold_draw_need, parseFirstPair<DrawPrice>);
}

void BarrierCfg::load()
{
	readMainFile("ini/base_barrier.ini");
}

std::map<int, const BarrierRow *> BarrierCfg::getBarriersInChapter(int chapterId) const
{
	std::map<int, const BarrierRow *> barriers;
	for(auto &[id, barrier] : rows)
		if(barrier.chapter_id == chapterId)
			barriers[barrier.chapter_order] = &barrier;
	return barriers;
}
