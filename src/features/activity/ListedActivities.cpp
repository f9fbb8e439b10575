#include "features/activity/ListedActivities.h"

namespace {
// Returns which counter of an event contains its waiting time. Empty if events of this kind have none.
std::optional<size_t> findWaitingTimeCounter(int kind)
{
	switch(kind) {
	case ActivityKind::boxHunt: return BOX_HUNT_WAITING_TIME;
	case ActivityKind::riverLamps: return RIVER_LAMPS_WAITING_TIME;
	default: return {};
	}
}

// Sets a counter of an event. If it contains the waiting time, this also updates the countdown.
void setCounter(Activity &event, size_t counter, int value)
{
	if(event.value.size() >= counter)
		event.value[counter - 1] = value;
	if(findWaitingTimeCounter(event.act_temp_id) == counter)
		event.waitingTime = TimeLeft(value);
}
}

void ListedActivities::replaceAll(const ActivityList &list)
{
	activities.clear();
	for(auto &event : list.act_infos) {
		const auto waitingTimeCounter = findWaitingTimeCounter(event.act_temp_id);
		const int waitingSeconds = waitingTimeCounter ? eventCounter(event, *waitingTimeCounter) : 0;
		activities.push_back({event, TimeLeft(waitingSeconds)});
	}
}

void ListedActivities::replace(const DATA_ACT_INFO &newRecord)
{
	for(auto &event : activities)
		if(isSameEventAndTemplate(event, newRecord))
			static_cast<DATA_ACT_INFO &>(event) = newRecord;
}

// ---------------------------------------------------------------- rewards

void ListedActivities::markClaimed(const ActivityRewardClaimed &reply)
{
	markTiersClaimed(reply, [&](const ActivityTier &tier) { return tier.level == reply.level; });
}

void ListedActivities::markClaimed(const TypedActivityRewardClaimed &reply)
{
	markTiersClaimed(reply,
					 [&](const ActivityTier &tier) { return tier.type == reply.type && tier.level == reply.level; });
}

template <class Reply, class IsClaimed> void ListedActivities::markTiersClaimed(const Reply &reply, IsClaimed isClaimed)
{
	for(auto &event : activities) {
		if(!isSameEventAndTemplate(event, reply))
			continue;
		for(auto &tier : event.act_reward_infos)
			if(isClaimed(tier)) {
				tier.reward_state = uint8_t(TierState::claimed);
				tier.already_num++;
				event.exist_untakereward = reply.has_remain_reward;
			}
	}
}

// ---------------------------------------------------------------- waiting times and lamps

// The player can only skip the waiting time of the box hunt and of the river lamps. The counter is cleared in every
// record of the event, whatever its template.
void ListedActivities::clearWaitingTime(const ActivityRestEnded &reply)
{
	const bool isRiverLamps = reply.act_temp_id == ActivityKind::riverLamps;
	const size_t waitingTimeCounter = isRiverLamps ? size_t(RIVER_LAMPS_WAITING_TIME) : size_t(BOX_HUNT_WAITING_TIME);
	for(auto &event : activities) {
		if(!isSameEvent(event, reply))
			continue;
		setCounter(event, waitingTimeCounter, 0);
		if(isRiverLamps) // the reward of a lamp can be claimed after the waiting time
			event.exist_untakereward |= 1;
	}
}

void ListedActivities::floatLamp(const LampFloated &reply)
{
	for(auto &event : activities)
		if(isSameEvent(event, reply)) {
			setCounter(event, FLOATED_LAMP, reply.fete_type);
			setCounter(event, RIVER_LAMPS_WAITING_TIME, reply.remain_cd);
		}
}

void ListedActivities::removeLamp(const LampGiftClaimed &reply)
{
	for(auto &event : activities)
		if(isSameEvent(event, reply)) {
			event.exist_untakereward = 0;
			setCounter(event, FLOATED_LAMP, 0);
		}
}
