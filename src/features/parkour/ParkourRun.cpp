/*
 * Keeps the account of a single run: power, distance, points and chests. `advance()` applies the
 * passing of time, while the other methods apply single events. Power and points are both cut off
 * exactly at their limits, and the tests for the end of the run rely on this.
 */
#include "features/parkour/ParkourRun.h"
#include "config/tables/ParkourCfg.h"
#include "core/GameClock.h"
#include "engine/Runtime.h"

namespace {
constexpr int SCORE_WITHOUT_CHESTS = 1000; // points that end the run if the tables define no chests
}

ParkourRun::ParkourRun(double powerLimit, const std::vector<ParkourScoreRow> *rows)
	: powerLimit(powerLimit), power(powerLimit),
	  highestRewardScore(rows && !rows->empty() ? rows->front().score : SCORE_WITHOUT_CHESTS)
{
	// The table starts with the highest chest, so going backwards puts the lowest first.
	if(rows)
		for(auto row = rows->rbegin(); row != rows->rend(); ++row)
			chests.push_back({row->score, row->reward});
}

void ParkourRun::advance(double dt, double groundSpeed)
{
	constexpr double POWER_LOSS_PER_SECOND = 1, UNITS_PER_METRE = 100;
	constexpr bool IS_FORCED = true;
	powerChange(-POWER_LOSS_PER_SECOND * dt, IS_FORCED);
	// A speed of 500 over 2 seconds adds 10 metres.
	distance += groundSpeed * dt / UNITS_PER_METRE;
}

bool ParkourRun::isPowerLossBlocked() const
{
	// `lossBlockedUntil` starts at -1, before any time of the clock, so nothing is blocked at
	// first.
	return lossBlockedUntil >= the<GameClock>().timeSinceAppStart();
}

void ParkourRun::powerChange(double amount, bool isForced)
{
	if(amount > 0 || isForced || !isPowerLossBlocked())
		power = std::clamp(power + amount, 0.0, powerLimit);
}

void ParkourRun::addScore(int points)
{
	// Negative points count as 0. With a limit of 1000, 990 and 20 more give 1000.
	score = std::min(score + std::max(0, points), highestRewardScore);
	for(Chest &chest : chests)
		chest.achieved = score >= chest.score;
}

std::vector<RewardEntry> ParkourRun::getRewards() const
{
	std::vector<RewardEntry> rewards;
	for(const Chest &chest : chests)
		if(chest.achieved)
			rewards.insert(rewards.end(), chest.reward.begin(), chest.reward.end());
	return rewards;
}
