/*
 * Reads the ring's reward ranges; the search by rank is inherited.
 */
#pragma once
#include "config/tables/RankRewards.h"

class RingCfg : public RankRewards {
public:
	void load() override { readMainFile("ini/base_ring_reward.ini"); }
};
