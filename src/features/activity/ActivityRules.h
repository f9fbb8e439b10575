#pragma once
#include "features/activity/ActivityRecords.h"

// What an answer is about: an event of a suite, or also its template. Most mean the latter.
template <class One, class Other> bool sameEvent(const One &one, const Other &other)
{
	return one.act_suite_id == other.act_suite_id && one.act_ins_id == other.act_ins_id;
}
template <class One, class Other> bool sameActivity(const One &one, const Other &other)
{
	return sameEvent(one, other) && one.act_temp_id == other.act_temp_id;
}

// Welfare counts otherwise: see GiftState.
enum class TierState : uint8_t { early, claimable, claimed };
TierState stateOf(const ActivityTier &tier);

int valueOf(const DATA_ACT_INFO &activity, size_t place); // of its counters, from 1; 0 for one that is missing
std::string periodOf(const DATA_ACT_INFO &activity);

// How the light of the prize board hops from prize to prize until it stays: slower and slower, for seven seconds.
class PrizeLight {
public:
	enum Step { rests, hops, stays };
	Step tick(double seconds); // about ten times a second, with the time since the last one

private:
	int tenths = 0, skips = 1;
};

// The events' templates: rows of base_off_act_template.ini.
namespace ActivityKind {
enum Value : int {
	firstRecharge = 1,
	rechargeSteps = 2,
	powerSteps = 4,
	loginDays = 5,
	fund = 7,
	levelSteps = 8,
	lampsWithDraws = 9,
	drawRanks = 10,
	rechargeRanks = 12,
	largeRecharges = 14,
	guildLevels = 15,
	boxHunt = 16,
	smallRecharges = 17,
	riverLamps = 18,
	limitedSale = 20,
	dailyTasks = 22,
	wishingPool = 23,
	oneYuan = 24,
	tenYuan = 25,
	drawSteps = 26,
	monthCard = 27,
	halberd = 28,
	rebate = 29,
	mountsAndDraws = 30,
	mounts = 31,
	roulette = 32,
	sale = 33,
	lanterns = 34,
	magpieBridge = 35,
	sevenDays = 36,
	powerRanks = 37,
	savedRecharges = 38,
	cheapDraws = 39,
	oldGoods = 40,
	merchant = 41,
	fingerGuess = 42,
	todaysRecharge = 43,
	todaysSpending = 44,
	rechargeRanksOfAll = 45, // of several cities
	multiplier = 47,
	todaysDraws = 48,
	todaysMerchant = 49,
	drawsOfEachKind = 50,
	rechargePoints = 51,
	todaysGlow = 52,
	jade = 53,
	mergedFirstRecharge = 101, // from here on those of cities that have become one
	mergedRechargeSteps = 102,
	mergedRebate = 104,
	mergedDraws = 106,
	mergedLoginDays = 107,
	mergedSale = 109,
	mergedRechargeGifts = 110
};
}
