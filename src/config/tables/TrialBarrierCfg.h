#pragma once
#include "config/Table.h"

struct TrialDungeonRow {
	int id = 0;
	std::string name;
	int type = 0; // id of the trial to which the dungeon belongs
	int difficulty = 0; // from 1 on
	int open_lv = 0; // hero level that opens the dungeon
	int time_limit = 0; // in seconds
	int scene_id = 0; // for a trial in the runner game, the id of the course
};

struct TrialBarrierRow {
	int id = 0; // kind of trial: a TrialType
	std::string name, desc;
	int rewardType = 0;
	std::string open_days_desc, pass_cond_desc;
	int open_lv = 0;
	std::map<int, const TrialDungeonRow *> dungeons; // by difficulty
};

// A bonus for VIP players: either a higher amount of one reward, or additional rewards.
struct TrialBonus {
	int rewardType = 0;
	double percentage = 0; // share of the reward that is added: 0.5 adds 50%
	std::vector<RewardEntry> rewards;
};

struct TrialVipWelfareRow {
	int trial_barrier_id = 0;
	int vip_req = 0; // VIP level that the player needs for the bonus
	int type = 0; // 1: a higher amount of one reward, otherwise: additional rewards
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
