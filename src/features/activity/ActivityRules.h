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
// What the counters of some events contain. Waiting times are in seconds, until the event can be played again.
enum BoxHuntCounter : size_t { BOX_HUNT_WAITING_TIME = 2, BOX_HUNT_RANK };
enum RiverLampsCounter : size_t {
	FLOATED_LAMP = 2, // the lamp with an unclaimed reward, from 1; 0 if there is none
	RIVER_LAMPS_WAITING_TIME,
	FIRST_LAMP_GOODS = 5 // goods id of the first lamp; the other lamps follow
};

std::string eventPeriodText(const DATA_ACT_INFO &activity);

// The two prize draws for new players, each available once a day.
constexpr int LAST_DRAW_DAY = 8;
namespace DrawState {
enum Value : uint8_t { usedToday, ready, readyTomorrow }; // other values mean `usedToday`, too
}

// The timing of the light that hops from prize to prize. It slows down, and stops after seven seconds.
class PrizeLight {
public:
	enum Step { rests, hops, stays }; // `stays`: the light has reached its last prize
	Step tick(double seconds); // call it about ten times a second, with the seconds since the last call

private:
	int elapsedTenths = 0; // tenths of a second
	int ticksSinceHop = 1;
};
