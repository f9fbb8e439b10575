#pragma once
#include "features/activity/ActivityRules.h"

// The events in the activity centre. An event can have several records, each with another template.
class ListedActivities {
public:
	const std::vector<Activity> &getAll() const { return activities; }

	void replaceAll(const ActivityList &list);
	void replace(const DATA_ACT_INFO &newRecord);

	// Apply a successful reply to every record that it is about.
	void markClaimed(const ActivityRewardClaimed &reply);
	void markClaimed(const TypedActivityRewardClaimed &reply);
	void clearWaitingTime(const ActivityRestEnded &reply);
	void floatLamp(const LampFloated &reply);
	void removeLamp(const LampGiftClaimed &reply);

private:
	template <class Reply, class IsClaimed> void markTiersClaimed(const Reply &reply, IsClaimed isClaimed);

	std::vector<Activity> activities;
};
