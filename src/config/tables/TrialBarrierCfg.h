#pragma once
#include "config/Table.h"

struct TrialDungeonRow {
	int id = 0;
	std::string name;
	int type = 0; // id of the trial
	int difficulty = 0; // from 1 on
	int open_lv = 0; // role level
	int time_limit = 0; // seconds
	int scene_id = 0; // for the running game, the id of the course
};

struct TrialBarrierRow {
	int id = 0; // the kind of trial
	std::string name, desc;
	int rewardType = 0;
	std::string open_days_desc, pass_cond_desc;
	int open_lv = 0;
	std::map<int, const TrialDungeonRow *> dungeons; // by difficulty
};

// A bonus for VIP players: more of one kind of reward, or additional rewards.
struct TrialBonus {
	int rewardType = 0;
	double percentage = 0; // share that is added, as a fraction
	std::vector<RewardEntry> rewards;
};

struct TrialVipWelfareRow {
	int trial_barrier_id = 0;
	int vip_req = 0; // VIP level
	int type = 0; // 1 for more of one kind of reward, otherwise additional rewards
	TrialBonus params;
};

class TrialBarrierCfg : public Table<TrialBarrierRow> {
public:
	void load() override;
	const std::map<int, TrialBarrierRow> &get_all_barriers() const { return rows; }
	const TrialBarrierRow *get_barrier(int id) const { return get(id); }
	const TrialDungeonRow *get_dungeon_by_id(int id) const { return findRow(dungeons, id); }
	const TrialVipWelfareRow *getBarrierVipWelfare(int trialId) const { return findRow(welfare, trialId); }

private:
	std::map<int, TrialDungeonRow> dungeons;
	std::map<int, TrialVipWelfareRow> welfare;
};
