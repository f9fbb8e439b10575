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
//	keep(the<GameSocket>().hear<HalberdShot>([this](const HalberdShot &shot) { shoot(shot); }));
class ActivityController {
public:
	void start();

	// The latest reply of this type; empty until the server has sent one.
	template <class Told> const Told &last() const { return std::get<Told>(told); }
	const std::vector<Activity> &getActivities() const { return activities; }
	const DATA_ACT_INFO_SHORT *smallGift(int kind) const; // kind: oneYuan or tenYuan; null while there is no such event
	bool isActivityOpen(int activity) const; // according to the dates in the tables

	// Whether the player has chosen to buy missing lamps for wishes without being asked. Kept until the game is closed.
	bool buysWishingLamps = false;

	void claim(const Activity &of, int level);
	void claim(const Activity &of, int type, int level); // for events with several types of tiers
	void buyFund(const Activity &of);
	void buyLimitedOffer(); // buys the current offer of the limited sale
	void huntBoxes(const Activity &of); // asks the server to open the scene of the box hunt

private:
	template <class... Records> void keep(EventName<> then = {});
	template <class Answer, class Apply> void onSuccess(Apply apply);
	template <class Told> Told &held() { return std::get<Told>(told); }
	void enterScreens();
	void enterOffers();
	void hearClaims();
	void hearLamps();
	void hearSales();
	void hearDraws();
	void hearGames();
	template <class Claimed, class IsClaimed> void claimed(const Claimed &reply, IsClaimed isClaimed);
	void showLampGift(const LampGift &gift);

	std::tuple<SlotLottery, SlotDrawn, StandingOffers, RankRewards, ActivityRank, ActivityDrops, SmallRechargeOpen,
			   SmallRecharge, LimitedSaleOpen, LimitedSale, WishingPoolOpen, WishingPool, SmallGifts, OneYuanGift,
			   TenYuanGift, HalberdOpen, Halberd, RouletteOpen, Roulette, MultiplierOpen, Multiplier, DoubleSevenOpen,
			   DoubleSeven, FingerGuessOpen, FingerGuess>
		told;
	std::vector<Activity> activities;
	PendingRequests<std::array<int, 5>> claiming; // the event's three ids, then type and level of the tier
};
