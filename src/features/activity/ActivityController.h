#pragma once
#include "core/Event.h"
#include "features/activity/ActivityRules.h"
#include "net/PendingRequests.h"
#include <array>
#include <tuple>

// A listed event has changed, for example because a reward was claimed. The list itself arrives as an ActivityList.
inline constexpr EventName<> ON_UPDATE_ACTIVITY_INFO{"ON_UPDATE_ACTIVITY_INFO"};

// Stores the latest data of the server's events, and reports whether the player's requests have succeeded. A screen
// that needs more of a reply than what is stored here listens to that reply itself:
//
//	keepSubscription(the<GameSocket>().subscribeTo<HalberdShot>([this](const HalberdShot &shot) { shoot(shot); }));
class ActivityController {
public:
	void start();

	// The latest reply of this type; empty until the server has sent one.
	template <class Reply> const Reply &latestReply() const { return std::get<Reply>(replies); }
	const std::vector<Activity> &getActivities() const { return activities; }
	// `kind` is oneYuan or tenYuan. Null while there is no such event.
	const DATA_ACT_INFO_SHORT *findSmallGiftEvent(int kind) const;
	bool isActivityOpen(int activity) const; // according to the dates in the tables

	// Whether the player has chosen to buy missing lamps for wishes without being asked. Kept until the game is closed.
	bool buysWishingLamps = false;

	void claimReward(const Activity &activity, int tierLevel);
	void claimTypedReward(const Activity &activity, int tierType, int tierLevel); // of an event with types of tiers
	void buyFund(const Activity &activity);
	void buyLimitedOffer();
	void enterBoxHunt(const Activity &activity); // asks the server to open the scene of the box hunt

private:
	template <class... Records> void subscribeAndStoreReplies(std::optional<EventName<>> eventToTrigger = {});
	template <class Reply, class Handler> void subscribeToAcceptedReply(Handler handleReply);
	template <class Reply> Reply &mutableLatestReply() { return std::get<Reply>(replies); }
	void registerScreens();
	void registerTownIcons();
	void subscribeToClaimMessages();
	void subscribeToLampMessages();
	void subscribeToSaleMessages();
	void subscribeToPrizeDrawMessages();
	void subscribeToMinigameMessages();
	template <class Reply, class IsClaimed> void markClaimed(const Reply &reply, IsClaimed isClaimed);
	void showLampGift(const LampGiftClaimed &gift);

	std::tuple<SlotLottery, SlotDrawn, StandingOffers, ActivityRankRewards, ActivityRank, ActivityDrops,
			   SmallRechargeOpen, SmallRechargeState, LimitedSaleOpen, LimitedSale, WishingPoolOpen, WishingPoolState,
			   SmallGifts, OneYuanGift, TenYuanGift, HalberdGameOpen, HalberdGameState, RouletteOpen, RouletteState,
			   MultiplierOpen, MultiplierState, DoubleSevenOpen, DoubleSevenState, FingerGuessOpen, FingerGuessEntered>
		replies;
	std::vector<Activity> activities;
	PendingRequests<std::array<int, 5>> pendingClaims; // the event's three ids, then type and level of the tier
};
