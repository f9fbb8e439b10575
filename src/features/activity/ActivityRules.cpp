#include "features/activity/ActivityRules.h"
#include "core/MultiLang.h"

TierState tierState(const ActivityTier &tier)
{
	return tier.reward_state == 1	? TierState::claimable
		   : tier.reward_state == 2 ? TierState::claimed
									: TierState::early;
}

int eventCounter(const DATA_ACT_INFO &activity, size_t counterNumber)
{
	return counterNumber >= 1 && counterNumber <= activity.value.size() ? activity.value[counterNumber - 1] : 0;
}

std::string eventPeriodText(const DATA_ACT_INFO &activity)
{
	const auto &from = activity.start_time, &to = activity.end_time;
	if(activity.day_flag == 0)
		return text("show_activity.start_end", from.year, from.month, from.day, to.year, to.month, to.day);
	return activity.day_flag > 1 ? text("show_activity.start_end_days", activity.day_flag)
								 : text("show_activity.forever");
}

PrizeLight::Step PrizeLight::tick(double seconds)
{
	constexpr int SLOWER = 20, SLOW = 40, END = 70;
	constexpr double TOLERANCE = 0.01; // floating-point numbers can't represent tenths exactly
	tenths += int(seconds * 10 + TOLERANCE);
	if(tenths >= END)
		return stays;
	const int every = tenths < SLOWER ? 1 : tenths < SLOW ? 2 : 4; // ticks per hop
	if(skips++ < every)
		return rests;
	skips = 1;
	return hops;
}
