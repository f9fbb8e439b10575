#pragma once
#include "config/tables/RankRewards.h"

class RingCfg : public RankRewards {
public:
	void load() override { read("ini/base_ring_reward.ini"); }
};
