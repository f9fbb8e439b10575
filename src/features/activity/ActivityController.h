#pragma once
#include "core/Event.h"
#include "features/activity/ActivityRules.h"
#include "net/PendingRequests.h"
#include <array>
#include <tuple>

// Something of a listed event has changed: a reward was claimed, say. The list itself comes as an ActivityList.
inline constexpr EventName<> ON_UPDATE_ACTIVITY_INFO{"ON_UPDATE_ACTIVITY_INFO"};

// What the server last told of its events, and how the player's requests went. It knows no screen: one that has more to
// show for an answer than what is stored hears it itself.
//
//	keep(the<GameSocket>().hear<HalberdShot>([this](const HalberdShot &shot) { shoot(shot); }));
class ActivityController {
public:
	void start();

	template <class Told> const Told &last() const { return std::get<Told>(told); } // empty until one came
	const std::vector<Activity> &getActivities() const { return activities; }
	const DATA_ACT_INFO_SHORT *smallGift(int kind) const; // of one yuan or ten; null when there is none
	bool isActivityOpen(int activity) const; // by the calendar

	bool buysWishingLamps = false; // when a wish lacks some; the player's choice until the game ends

	void claim(const Activity &of, int level);
	void claim(const Activity &of, int type, int level); // where there are tiers of several types
	void buyFund(const Activity &of);
	void buyLimitedOffer(); // the one that is shown
	void huntBoxes(const Activity &of); // its scene follows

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
	PendingRequests<std::array<int, 5>> claiming; // the event's three ids, type and level
};
