/*
 * Interprets the raw numbers of events for the pages, and times the light of a prize draw.
 */
#include "features/activity/ActivityRules.h"
#include "core/MultiLang.h"

TierState tierState(const ActivityTier &tier)
{
	switch(tier.reward_state) {
	case 1: return TierState::claimable;
	case 2: return TierState::claimed;
	default: return TierState::early;
	}
}

int eventCounter(const DATA_ACT_INFO &activity, size_t counterNumber)
{
	// A missing counter reads as 0, so callers can't tell it from a counter that is 0.
	const bool exists = counterNumber >= 1 && counterNumber <= activity.value.size();
	return exists ? activity.value[counterNumber - 1] : 0;
}

// An event lasts from one date to another, a number of days, or forever.
std::string eventPeriodText(const DATA_ACT_INFO &activity)
{
	// 0 means dates, 2 or more a number of days, and anything else forever.
	if(activity.day_flag == 0) {
		const auto &start = activity.start_time, &end = activity.end_time;
		return text("show_activity.start_end", start.year, start.month, start.day, end.year, end.month, end.day);
	}
	if(activity.day_flag > 1)
		return text("show_activity.start_end_days", activity.day_flag);
	return text("show_activity.forever");
}

PrizeLight::Step PrizeLight::tick(double seconds)
{
	constexpr int SLOWER_AFTER = 20, SLOWEST_AFTER = 40, END = 70; // tenths of a second
	constexpr double TOLERANCE = 0.01; // floating-point numbers can't represent tenths exactly
	elapsedTenths += int(seconds * 10 + TOLERANCE);
	if(elapsedTenths >= END)
		return stays;

	int ticksPerHop = 4;
	if(elapsedTenths < SLOWER_AFTER)
		ticksPerHop = 1;
	else if(elapsedTenths < SLOWEST_AFTER)
		ticksPerHop = 2;

	// With 2 ticks per hop, a hop sets the count to 1, the next tick rests and raises it to 2, and
	// the one after hops again.
	if(ticksSinceHop < ticksPerHop) {
		ticksSinceHop++;
		return rests;
	}
	ticksSinceHop = 1;
	return hops;
}
