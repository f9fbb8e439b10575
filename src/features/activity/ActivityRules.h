#pragma once
#include "features/activity/ActivityKind.h"
#include "features/activity/ActivityRecords.h"

// Whether two records belong to the same event. Use isSameEventAndTemplate for replies that also contain the template.
template <class One, class Other> bool isSameEvent(const One &one, const Other &other)
{
	return one.act_suite_id == other.act_suite_id && one.act_ins_id == other.act_ins_id;
}
template <class One, class Other> bool isSameEventAndTemplate(const One &one, const Other &other)
{
	return isSameEvent(one, other) && one.act_temp_id == other.act_temp_id;
}

// The state of an event's reward. Welfare rewards have a GiftState instead, with other numbers.
enum class TierState : uint8_t { early, claimable, claimed };
TierState tierState(const ActivityTier &tier);

int eventCounter(const DATA_ACT_INFO &activity, size_t counterNumber); // counters are numbered from 1
std::string eventPeriodText(const DATA_ACT_INFO &activity);

// The timing of the light that hops from prize to prize. It slows down, and stops after seven seconds.
class PrizeLight {
public:
	enum Step { rests, hops, stays }; // `stays`: the light has reached its last prize
	Step tick(double seconds); // call it about ten times a second, with the seconds since the last call

private:
	int elapsedTenths = 0; // tenths of a second
	int ticksSinceHop = 1;
};
