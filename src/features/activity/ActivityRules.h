#pragma once
#include "features/activity/ActivityKind.h"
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
