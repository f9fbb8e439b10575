/*
 * Receives the server's messages about recharge rewards, the limited-time sale and the two small
 * gifts, and keeps the latest record of each for the screens. start registers the screens, the
 * message handlers and the town icons. The icons hold no state of their own: their callbacks read
 * the stored records when asked, and events announce that a record has changed. Handlers for a
 * purchase or recharge update parts of the stored sale, so it stays current without a new full
 * reply.
 */
#include "features/offers/OffersController.h"
#include "features/activity/ActivityRules.h"
#include "features/offers/LimitedTimePurchaseUI.h"
#include "features/offers/OneRmbActUI.h"
#include "features/offers/SmallRechargeRewardUI.h"
#include "features/offers/TenYuanActivityUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"

void OffersController::start()
{
	auto &screens = the<Screens>();
	screens.registerScreen<LimitedTimePurchaseUI>();
	screens.registerScreen<SmallRechargeRewardUI>();
	screens.registerScreen<OneRmbActUI>();
	screens.registerScreen<TenYuanActivityUI>();

	auto &socket = the<GameSocket>();
	socket.on<SmallRechargeOpen>([this](const SmallRechargeOpen &message) {
		// Stored before the event is triggered, because listeners that ask whether the icon is
		// open read this record.
		smallRechargeOpen = message;
		the<Event>().Trigger(ON_MAINUI_MISC_INFO_CHANGE);
	});
	socket.on<SmallRechargeState>([this](const SmallRechargeState &reply) { smallRecharge = reply; });

	subscribeToLimitedSale();
	subscribeToSmallGifts();
	registerTownIcons();
}

void OffersController::registerTownIcons()
{
	auto &town = the<Functions>();
	town.registerCallbacks(TownOffer::SmallRecharge, {.isOpen = [this] { return smallRechargeOpen.active == 1; }});
	town.registerCallbacks(TownOffer::LimitedTime, {.isOpen = [this] { return isLimitedSaleOpen(); }});

	const auto registerSmallGift = [&](auto townOffer, int kind) {
		// These callbacks stay registered after the function has returned, so they copy kind. The
		// enclosing lambda may capture by reference, as it is called just below.
		const auto hasUnclaimedReward = [this, kind] {
			const auto *event = findSmallGiftEvent(kind);
			// Without an event of this kind there is no mark, and isOpen returns false as well.
			return event && event->exist_untakereward > 0;
		};
		const auto isOpen = [this, kind] { return findSmallGiftEvent(kind) != nullptr; };
		town.registerCallbacks(townOffer, {.isIconMarked = hasUnclaimedReward, .isOpen = isOpen});
	};
	registerSmallGift(TownOffer::OneYuan, ActivityKind::oneYuan);
	registerSmallGift(TownOffer::TenYuan, ActivityKind::tenYuan);
}

void OffersController::subscribeToLimitedSale()
{
	auto &socket = the<GameSocket>();
	socket.on<LimitedSaleOpen>([this](const LimitedSaleOpen &message) {
		limitedSaleOpen = message;
		the<Event>().Trigger(ON_MAINUI_MISC_INFO_CHANGE);
	});
	// Replaces the whole record. The two handlers below overwrite the fields of one series each
	// and leave remain_sec alone.
	socket.on<LimitedSale>([this](const LimitedSale &reply) { limitedSale = reply; });

	socket.on<LimitedRecharge>([this](const LimitedRecharge &reached) {
		showMsg(text("show_activity.limited_time_recharge_ret"));
		limitedSale.cur_charge_money = reached.new_charge_money;
		limitedSale.cur_charge_rewards = reached.new_charge_rewards;
		limitedSale.remain_charge = reached.remain_charge;
	});

	socket.on<LimitedOfferBought>([this](const LimitedOfferBought &bought) {
		// A failed purchase leaves the current offer and the remaining count untouched.
		if(!reportResult(bought))
			return;
		// Must come before the assignments: cur_consume_rewards still holds what was just bought,
		// and afterwards it holds the next offer.
		showRewardMsg(limitedSale.cur_consume_rewards);
		limitedSale.cur_consume_gold = bought.new_consume_gold;
		limitedSale.cur_consume_rewards = bought.new_consume_rewards;
		// Counted down here, whereas the recharge handler above takes its remaining count from the
		// message.
		limitedSale.remain_consume--;
	});
}

// ---------------------------------------------------------------- gifts for one yuan and ten yuan

void OffersController::subscribeToSmallGifts()
{
	auto &socket = the<GameSocket>();
	socket.on<SmallGifts>([this](const SmallGifts &message) {
		// Both events follow the assignment, so their listeners find the new list.
		smallGifts = message;
		the<Event>().Trigger(ON_ONE_YUAN_ACTIVITY_STATUS);
		the<Event>().Trigger(ON_TEN_YUAN_ACTIVITY_STATUS);
	});

	socket.on<OneYuanGift>([this](const OneYuanGift &reply) {
		// After a failed reply, the last good record stays in place.
		if(reportResult(reply))
			oneYuanGift = reply;
	});
	socket.on<TenYuanGift>([this](const TenYuanGift &reply) {
		if(reportResult(reply))
			tenYuanGift = reply;
	});
	socket.on<QQNumberLeft>([](const QQNumberLeft &reply) {
		if(reportResult(reply))
			showMsg(text("show_activity.commit_qq_number_ret_0"));
	});
}

const DATA_ACT_INFO_SHORT *OffersController::findSmallGiftEvent(int kind) const
{
	const auto &events = smallGifts.act_infos;
	// Searches from the back, so if several events share a kind, the last one in the list is used.
	const auto it = std::find_if(events.rbegin(), events.rend(), [&](auto &gift) { return gift.act_temp_id == kind; });
	// The pointer leads into smallGifts and becomes invalid when the next SmallGifts message
	// replaces the list. Callers should look the event up again instead of keeping it.
	return it == events.rend() ? nullptr : &*it;
}

void OffersController::markOneYuanRewardClaimed(const ActivityRewardClaimed &reply)
{
	const auto *giftEvent = findSmallGiftEvent(ActivityKind::oneYuan);
	// A claim is ignored if the known one-yuan event is a different one. If no such event is
	// known, the claim is still applied.
	const bool isOtherEvent = giftEvent && !isSameEventAndTemplate(*giftEvent, reply);
	if(isOtherEvent)
		return;

	auto &tiers = oneYuanGift.act_reward_infos;
	// Changes the stored copy, so the gift counts as claimed without another reply from the
	// server. A level that isn't in the list changes nothing.
	const auto tier = std::ranges::find(tiers, reply.level, &ActivityTier::level);
	if(tier != tiers.end())
		tier->reward_state = uint8_t(TierState::claimed);
}
