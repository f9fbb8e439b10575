#pragma once
#include "config/tables/RankRewards.h"

class ArenaCfg : public RankRewards {
public:
	void load() override { readMainFile("ini/base_arena_reward.ini"); }
};
