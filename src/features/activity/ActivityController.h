#pragma once
#include "core/Event.h"
#include "features/activity/ListedActivities.h"
#include "net/PendingRequests.h"
#include <array>

// A listed event has changed, for example because a reward was claimed. The list itself arrives as an ActivityList.
inline constexpr EventName<> ON_UPDATE_ACTIVITY_INFO{"ON_UPDATE_ACTIVITY_INFO"};

// The server's events, as the activity centre lists them, and the rewards that the player claims there. Events with a
// screen of their own are also in OffersController and RevelsController.
class ActivityController {
public:
	void start();

	const std::vector<Activity> &getActivities() const { return activities.getAll(); }
	bool isActivityOpen(int activity) const; // according to the dates in the tables

	// The server's latest replies. Empty until it has sent them.
	const StandingOffers &getStandingOffers() const { return standingOffers; }
	const ActivityRank &getRanking() const { return ranking; }
	const ActivityRankRewards &getRankRewards() const { return rankRewards; }
	const ActivityDrops &getDrops() const { return drops; } // added to the rewards of dungeons

	void claimReward(const Activity &activity, int tierLevel);
	void claimTypedReward(const Activity &activity, int tierType, int tierLevel); // of an event with types of tiers
	void buyFund(const Activity &activity);
	void enterBoxHunt(const Activity &activity); // asks the server to open the scene of the box hunt

private:
	void subscribeToActivityList();
	void subscribeToClaimedRewards();
	void subscribeToRiverLamps();

	ListedActivities activities;
	StandingOffers standingOffers;
	ActivityRank ranking;
	ActivityRankRewards rankRewards;
	ActivityDrops drops;
	PendingRequests<std::array<int, 5>> pendingClaims; // the event's three ids, then type and level of the tier
};
