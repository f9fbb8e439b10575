/*
 * Loads the trials, their dungeons and the VIP bonuses, then links the dungeons to their trials.
 * The links are plain pointers into the dungeon map, so they last only as long as its entries.
 */
#include "config/tables/TrialBarrierCfg.h"
#include "config/Literal.h"
#include "core/Log.h"

template <class Fields> void fields(Fields &key, TrialBarrierRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("desc", row.desc);
	key("rewardType", row.rewardType);
	key("open_days_desc", row.open_days_desc);
	key("pass_cond_desc", row.pass_cond_desc);
	key("open_lv", row.open_lv);
}

template <class Fields> void fields(Fields &key, TrialDungeonRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("type", row.type);
	key("difficulty", row.difficulty);
	key("open_lv", row.open_lv);
	key("time_limit", row.time_limit);
	key("scene_id", row.scene_id);
}

// Parses "[reward type,share]".
static TrialBonus parseRewardShare(const std::string &text)
{
	// Elements are counted from 1: "[2,0.5]" gives reward type 2 and share 0.5.
	const Literal share = parseSquareBracketLiteral(text);
	return {toInt(share[1].num()), share[2].num()};
}

template <class Fields> void fields(Fields &key, TrialVipWelfareRow &row)
{
	key("trial_barrier_id", row.trial_barrier_id);
	key("vip_req", row.vip_req);
	// Has to be read before params, because the type decides how that column is parsed.
	key("type", row.type);
	if(row.type == 1)
		key("params", row.params, parseRewardShare);
	else
		key("params", row.params.rewards);
}

void TrialBarrierCfg::load()
{
	readMainFile("ini/base_trial_barrier.ini");
	dungeons = readMap<TrialDungeonRow>("ini/base_trial_dungeon.ini");
	welfare = readMap("ini/base_trial_barrier_vip_welfare.ini", &TrialVipWelfareRow::trial_barrier_id);

	// Needs both maps filled. If two dungeons share trial and difficulty, the one with the higher
	// id is kept.
	for(auto &[id, dungeon] : dungeons) {
		const auto trial = rows.find(dungeon.type);
		if(trial != rows.end())
			trial->second.dungeons[dungeon.difficulty] = &dungeon;
		else
			ccerr("trial dungeon %d belongs to no trial", id);
	}
}
