#pragma once
#include "config/Table.h"

struct TalentRow {
	int id = 0;
	int level = 0; // page of the talent tree
	int trunk_value = 0, branch_value = 0, sub_branch_value = 0; // position on the page
	int ba_type = 0, ba_value = 0; // a BattleAttribute and the amount by which the talent raises it
	int carrer_1_skill = 0, carrer_2_skill = 0, carrer_3_skill = 0;
	int required_lv = 0, need_coin = 0, need_experience = 0;
};

// The talent tree. It isn't loaded at the start, because no screen uses it yet.
class TalentCfg : public Table<TalentRow> {
public:
	void load() override;
};
