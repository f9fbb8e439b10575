/*
 * Describes tables that share one row layout and one loader and differ in the file they read.
 */
#pragma once
#include "config/Table.h"

struct RankRewardRow {
	int id = 0;
	int start_rank = 0, end_rank = 0; // both included
	std::vector<RewardEntry> rewards;
};

// Rewards by rank.
class RankRewardCfg : public Table<RankRewardRow>
{
public:
	void load() override;

protected:
	explicit RankRewardCfg(const char *file) : file(file) {}

private:
	// The text isn't copied, so it must outlive the table; the string literals passed below do.
	const char *file;
};

class ArenaCfg : public RankRewardCfg
{
public:
	ArenaCfg() : RankRewardCfg("ini/base_arena_reward.ini") {}
};

class RingCfg : public RankRewardCfg
{
public:
	RingCfg() : RankRewardCfg("ini/base_ring_reward.ini") {}
};
