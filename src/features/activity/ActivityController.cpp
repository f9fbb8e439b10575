#include "features/activity/ActivityController.h"
#include "config/tables/ActivityCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "engine/Theatre.h"
#include "features/activity/ActShowUI.h"
#include "features/activity/ActivityRankUI.h"
#include "features/activity/ActivityRechargeRankRewardUI.h"
#include "features/activity/ShowActivities.h"
#include "features/boxhunt/BoxHunt.h"
#include "features/boxhunt/BoxHuntDialogs.h"
#include "features/offers/LimitedTimePurchaseUI.h"
#include "features/offers/OneRmbActUI.h"
#include "features/offers/SmallRechargeRewardUI.h"
#include "features/offers/TenYuanActivityUI.h"
#include "features/revels/DoubleSevenActUI.h"
#include "features/revels/DrawRouletteUI.h"
#include "features/revels/FingerGuessUI.h"
#include "features/revels/ShootHalberdUI.h"
#include "features/revels/WishingPoolUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/HtmlText.h"

namespace {
// Some replies report a result, either as `ret` or as `res`.
// clang-format off
template <class Reply> concept HasResult = requires(Reply reply) { reply.ret; } || requires(Reply reply) { reply.res; };
// clang-format on

// The counters of an event are numbered from 1.
constexpr size_t LAMP_COUNTER = 2; // river lamps: the lamp with an unclaimed reward, or 0

// Returns which counter of an event contains its waiting time: the seconds until the event can be played again. 0 if
// events of this kind have no waiting time.
size_t waitingTimeCounter(int kind)
{
	switch(kind) {
	case ActivityKind::boxHunt: return 2;
	case ActivityKind::riverLamps: return 3;
	default: return 0;
	}
}

Markup listRewards(const RewardItems &rewards)
{
	Markup list;
	for(auto &reward : rewards)
		list += escapeTags(" ") + translateRewardItemToHtmlText(reward);
	return list;
}

// Sets a counter of an event. If it contains the waiting time, this also updates the countdown.
void setCounter(Activity &act, size_t counter, int value)
{
	if(act.value.size() >= counter)
		act.value[counter - 1] = value;
	if(waitingTimeCounter(act.act_temp_id) == counter)
		act.waitingTime = TimeLeft(value);
}

void showText(const char *key)
{
	showMsg(text(key));
}

void triggerActivityUpdate()
{
	the<Event>().Trigger(ON_UPDATE_ACTIVITY_INFO);
}
}

// From now on, stores each reply of these types and then triggers the event `eventToTrigger`. A refusal is reported
// instead, if there is a ReplyRule for the reply.
template <class... Replies> void ActivityController::subscribeAndStoreReplies(EventName<> eventToTrigger)
{
	const auto store = [this, eventToTrigger]<class Reply>(const Reply &reply) {
		if constexpr(HasResult<Reply>)
			if(findReplyRule(Reply::command.number) && !reportResult(reply))
				return;

		mutableLatestReply<Reply>() = reply;
		if(!eventToTrigger.name.empty())
			the<Event>().Trigger(eventToTrigger);
	};
	(the<GameSocket>().on<Replies>([store](const Replies &reply) { store(reply); }), ...);
}

template <class Reply, class Handler> void ActivityController::subscribeToAcceptedReply(Handler handleReply)
{
	the<GameSocket>().on<Reply>([handleReply](const Reply &reply) {
		if(reportResult(reply))
			handleReply(reply);
	});
}

void ActivityController::start()
{
	the<SceneFeatures>().registerMode({SceneType::stChild}, [] { return std::make_shared<BoxHunt>(); });

	subscribeAndStoreReplies<StandingOffers, ActivityRankRewards, ActivityRank, ActivityDrops, SmallRechargeState,
							 LimitedSale, WishingPoolState, OneYuanGift, TenYuanGift, HalberdGameState, RouletteState,
							 MultiplierOpen, MultiplierState, DoubleSevenOpen, DoubleSevenState, FingerGuessOpen,
							 FingerGuessEntered>();
	subscribeAndStoreReplies<SmallRechargeOpen, LimitedSaleOpen, HalberdGameOpen, RouletteOpen>(
		ON_MAINUI_MISC_INFO_CHANGE);
	subscribeAndStoreReplies<SmallGifts>(ON_ONE_YUAN_ACTIVITY_STATUS);
	the<GameSocket>().on<SmallGifts>([] { the<Event>().Trigger(ON_TEN_YUAN_ACTIVITY_STATUS); });
	registerScreens();

	the<GameSocket>().on<ActivityList>([this](const ActivityList &list) {
		activities.clear();
		for(auto &event : list.act_infos) {
			const int waitingSeconds = eventCounter(event, waitingTimeCounter(event.act_temp_id));
			activities.push_back({event, TimeLeft(waitingSeconds)});
		}
	});

	registerTownIcons();
	subscribeToClaimMessages();
	subscribeToLampMessages();
	subscribeToSaleMessages();
	subscribeToPrizeDrawMessages();
	subscribeToMinigameMessages();
}

void ActivityController::registerScreens()
{
	auto &screens = the<Screens>();
	screens.registerScreen<ShowActivities>();
	screens.registerScreen<ActShowUI>();
	screens.registerScreen<BeatBadBoyAboutUI>();
	screens.registerScreen<BeatBadBoyRankUI>();
	screens.registerScreen<BeatBadBoyRewardUI>();
	screens.registerScreen<ActivityRankUI>();
	screens.registerScreen<ActivityRechargeRankRewardUI>();
	screens.registerScreen<LimitedTimePurchaseUI>();
	screens.registerScreen<SmallRechargeRewardUI>();
	screens.registerScreen<OneRmbActUI>();
	screens.registerScreen<TenYuanActivityUI>();
	screens.registerScreen<DoubleSevenActUI>();
	screens.registerScreen<DoubleSevenAboutUI>();
	screens.registerScreen<DrawRouletteUI>();
	screens.registerScreen<FingerGuessUI>();
	screens.registerScreen<ShootHalberdUI>();
	screens.registerScreen<WishingPoolUI>();
}

// Icons in town, which are visible while their events are open.
void ActivityController::registerTownIcons()
{
	auto &town = the<Functions>();
	town.registerCallbacks(TownOffer::SmallRecharge,
						   {.isOpen = [this] { return latestReply<SmallRechargeOpen>().active == 1; }});
	town.registerCallbacks(TownOffer::LimitedTime,
						   {.isOpen = [this] { return latestReply<LimitedSaleOpen>().active == 1; }});
	town.registerCallbacks(TownOffer::WishingPool,
						   {.isIconMarked = [this] { return latestReply<WishingPoolOpen>().can_wish_by_star == 1; },
							.isOpen = [this] { return latestReply<WishingPoolOpen>().active == 1; }});
	town.registerCallbacks(TownOffer::ShootHalberd,
						   {.timesLeft = [this] { return latestReply<HalberdGameOpen>().remain_free_times; },
							.isOpen = [this] { return latestReply<HalberdGameOpen>().active == 1; }});
	town.registerCallbacks(TownOffer::DrawRoulette,
						   {.isIconMarked = [this] { return latestReply<RouletteOpen>().has_draw_chance == 1; },
							.isOpen = [this] { return latestReply<RouletteOpen>().active == 1; }});
	town.registerCallbacks(TownOffer::DoubleSeven,
						   {.isOpen = [this] { return latestReply<DoubleSevenOpen>().active == 1; }});

	const auto registerSmallGift = [&](auto townOffer, int kind) {
		const auto hasUnclaimedReward = [this, kind] {
			const auto *event = findSmallGiftEvent(kind);
			return event && event->exist_untakereward > 0;
		};
		const auto isOpen = [this, kind] { return findSmallGiftEvent(kind) != nullptr; };
		town.registerCallbacks(townOffer, {.isIconMarked = hasUnclaimedReward, .isOpen = isOpen});
	};
	registerSmallGift(TownOffer::OneYuan, ActivityKind::oneYuan);
	registerSmallGift(TownOffer::TenYuan, ActivityKind::tenYuan);
}

const DATA_ACT_INFO_SHORT *ActivityController::findSmallGiftEvent(int kind) const
{
	const auto &events = latestReply<SmallGifts>().act_infos;
	const auto it = std::find_if(events.rbegin(), events.rend(), [&](auto &gift) { return gift.act_temp_id == kind; });
	return it == events.rend() ? nullptr : &*it;
}

bool ActivityController::isActivityOpen(int activity) const
{
	for(auto &[id, suite] : the<ActivityCfg>().getActivitySuites()) {
		const bool containsActivity = std::ranges::count(suite.act_list, activity) > 0;
		if(containsActivity && suite.isOpen(the<WallClock>().localTime()))
			return true;
	}
	return false;
}

// ---------------------------------------------------------------- the activity centre

void ActivityController::claimReward(const Activity &activity, int tierLevel)
{
	const bool isNewClaim = pendingClaims.addUnlessRepeated(
		{activity.act_suite_id, activity.act_ins_id, activity.act_temp_id, 0, tierLevel});
	if(isNewClaim)
		the<GameSocket>().send(
			ClaimActivityReward{activity.act_suite_id, activity.act_ins_id, activity.act_temp_id, tierLevel});
}

void ActivityController::claimReward(const Activity &activity, int tierType, int tierLevel)
{
	const bool isNewClaim = pendingClaims.addUnlessRepeated(
		{activity.act_suite_id, activity.act_ins_id, activity.act_temp_id, tierType, tierLevel});
	if(isNewClaim)
		the<GameSocket>().send(ClaimTypedActivityReward{activity.act_suite_id, activity.act_ins_id,
														activity.act_temp_id, int16_t(tierType), tierLevel});
}

template <class Reply, class IsClaimed> void ActivityController::markClaimed(const Reply &reply, IsClaimed isClaimed)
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

void ActivityController::subscribeToClaimMessages()
{
	the<GameSocket>().on<ActivityRewardClaimed>([this] { pendingClaims.takeAnsweredRequest(); });
	the<GameSocket>().on<TypedActivityRewardClaimed>([this] { pendingClaims.takeAnsweredRequest(); });

	subscribeToAcceptedReply<ActivityRewardClaimed>([this](const ActivityRewardClaimed &reply) {
		const auto isClaimed = [&](const ActivityTier &tier) { return tier.level == reply.level; };
		markClaimed(reply, isClaimed);

		// The gift for one yuan has a screen of its own, which shows another record.
		const auto *giftEvent = findSmallGiftEvent(ActivityKind::oneYuan);
		if(!giftEvent || isSameEventAndTemplate(*giftEvent, reply)) {
			auto &tiers = mutableLatestReply<OneYuanGift>().act_reward_infos;
			const auto tier = std::ranges::find_if(tiers, isClaimed);
			if(tier != tiers.end())
				tier->reward_state = uint8_t(TierState::claimed);
		}

		showRewardMsg(reply.rewards);
		triggerActivityUpdate();
	});
	subscribeToAcceptedReply<TypedActivityRewardClaimed>([this](const TypedActivityRewardClaimed &reply) {
		markClaimed(reply, [&](auto &tier) { return tier.type == reply.type && tier.level == reply.level; });
		showRewardMsg(reply.rewards);
		triggerActivityUpdate();
	});
	subscribeToAcceptedReply<FundBought>([this](const FundBought &reply) {
		showText("show_activity.buy_fund_suc");
		for(auto &event : activities)
			if(isSameEventAndTemplate(event, reply.act_info))
				static_cast<DATA_ACT_INFO &>(event) = reply.act_info;
		triggerActivityUpdate();
	});
	the<GameSocket>().on<BoxHuntEntered>([](const BoxHuntEntered &reply) { reportResult(reply); });

	subscribeToAcceptedReply<ActivityRestEnded>([this](const ActivityRestEnded &reply) {
		const bool isRiverLamps = reply.act_temp_id == ActivityKind::riverLamps;
		const int kind = isRiverLamps ? ActivityKind::riverLamps : ActivityKind::boxHunt;
		// An event can have several records with different templates. Update all of them.
		for(auto &event : activities)
			if(isSameEvent(event, reply)) {
				setCounter(event, waitingTimeCounter(kind), 0);
				if(isRiverLamps) // the reward of a lamp can be claimed after the waiting time
					event.exist_untakereward |= 1;
			}
		triggerActivityUpdate();
		showText("show_activity.confirm_clear_cd_success");
	});
	subscribeToAcceptedReply<OldGoodsTraded>([](const OldGoodsTraded &reply) {
		ignoreImpatientTap(*the<Theatre>().stage()); // a second tap would find nothing left to trade
		showMsg(markup("show_activity.13437_ok", listRewards(reply.del_rewards), listRewards(reply.add_rewards)));
	});
}

void ActivityController::subscribeToLampMessages()
{
	subscribeToAcceptedReply<LampFloated>([this](const LampFloated &lamp) {
		for(auto &event : activities)
			if(isSameEvent(event, lamp)) {
				setCounter(event, LAMP_COUNTER, lamp.fete_type);
				setCounter(event, waitingTimeCounter(ActivityKind::riverLamps), lamp.remain_cd);
			}
	});

	subscribeToAcceptedReply<LampGiftClaimed>([this](const LampGiftClaimed &gift) {
		for(auto &event : activities)
			if(isSameEvent(event, gift)) {
				event.exist_untakereward = 0;
				setCounter(event, LAMP_COUNTER, 0);
			}
		// Update the list now, not when the alert closes: if another alert replaces it, its callback is never called.
		triggerActivityUpdate();
		showLampGift(gift);
	});
}

void ActivityController::showLampGift(const LampGiftClaimed &gift)
{
	const Markup points = colorByQuality(4, markup("show_activity.dragon_boat_festival_points", gift.new_points));
	const Markup message = markup("reward.get_reward_success") + listRewards(gift.rewards) + escapeTags(" ") + points;
	const auto content = std::make_shared<HtmlText>(message, HtmlTextOptions{.line_size = {480, 24}, .paper = true});
	content->setPosition(-content->size().width / 2, content->size().height / 2);

	const bool isAlertShown =
		showAlert(AlertOK{.title = text("show_activity.draw_title"), .nodeContent = content}) != nullptr;
	if(!isAlertShown)
		showRewardMsg(gift.rewards);
}

// ---------------------------------------------------------------- events with a screen of their own

void ActivityController::subscribeToSaleMessages()
{
	the<GameSocket>().on<LimitedRecharge>([this](const LimitedRecharge &reached) {
		showText("show_activity.limited_time_recharge_ret");
		auto &sale = mutableLatestReply<LimitedSale>();
		sale.cur_charge_money = reached.new_charge_money;
		sale.cur_charge_rewards = reached.new_charge_rewards;
		sale.remain_charge = reached.remain_charge;
	});
	subscribeToAcceptedReply<LimitedOfferBought>([this](const LimitedOfferBought &bought) {
		auto &sale = mutableLatestReply<LimitedSale>();
		showRewardMsg(sale.cur_consume_rewards);
		sale.cur_consume_gold = bought.new_consume_gold;
		sale.cur_consume_rewards = bought.new_consume_rewards;
		sale.remain_consume--;
	});
	subscribeToAcceptedReply<QQNumberLeft>([](auto &) { showText("show_activity.commit_qq_number_ret_0"); });
}

void ActivityController::subscribeToPrizeDrawMessages()
{
	the<GameSocket>().on<SlotLottery>([this](const SlotLottery &lottery) {
		mutableLatestReply<SlotLottery>() = lottery;
		mutableLatestReply<SlotDrawn>() = {};
		the<Event>().Trigger(MAINUI_MISC_NUM_CHANGE, 0, 0);
	});
	the<GameSocket>().on<SlotDrawn>([this](const SlotDrawn &drawn) { // a refusal also contains the current state
		mutableLatestReply<SlotDrawn>() = drawn;
		mutableLatestReply<SlotLottery>().total_gold = drawn.total_gold;
		mutableLatestReply<SlotLottery>().state = drawn.state;
		reportResult(drawn);
		the<Event>().Trigger(MAINUI_MISC_NUM_CHANGE, 0, 0);
	});

	subscribeToAcceptedReply<HalberdShot>([this](const HalberdShot &shot) {
		auto &halberd = mutableLatestReply<HalberdGameState>();
		halberd.remain_free_times = shot.remain_free_times;
		halberd.total_points = shot.total_points;
		halberd.used_points = shot.used_points;
		halberd.shoot_record = shot.shoot_record;
	});

	const auto updateWheel = [](auto &wheel, auto &reply) {
		wheel.recharge_draw_chance = reply.recharge_draw_chance;
		wheel.vip_draw_chance = reply.vip_draw_chance;
		auto &records = wheel.act_draw_record;
		if(!reply.act_draw_record.empty())
			records.insert(records.begin(), reply.act_draw_record.front());
	};
	subscribeToAcceptedReply<RouletteTurned>(
		[=, this](const RouletteTurned &reply) { updateWheel(mutableLatestReply<RouletteState>(), reply); });
	subscribeToAcceptedReply<MultiplierTurned>([=, this](const MultiplierTurned &reply) {
		updateWheel(mutableLatestReply<MultiplierState>(), reply);
		mutableLatestReply<MultiplierState>().cur_multi = reply.draw_result.multi;
	});
}

void ActivityController::subscribeToMinigameMessages()
{
	the<GameSocket>().on<WishingPoolOpen>([this](const WishingPoolOpen &pool) { // also sent after each wish
		const WishingPoolOpen oldPool = latestReply<WishingPoolOpen>();
		mutableLatestReply<WishingPoolOpen>() = pool;
		if(pool.active != oldPool.active || pool.can_wish_by_star != oldPool.can_wish_by_star)
			the<Event>().Trigger(ON_MAINUI_MISC_INFO_CHANGE);
	});
	subscribeToAcceptedReply<WishMade>([this](const WishMade &wish) {
		auto &pool = mutableLatestReply<WishingPoolState>();
		pool.tools_num = wish.tools_num;
		pool.wishing_remain_times = wish.wishing_remain_times;
		pool.cur_wishing = wish.cur_wishing;
		pool.wishing_record = wish.wishing_record;
	});
	subscribeToAcceptedReply<WishesChanged>([this](const WishesChanged &change) {
		auto &pool = mutableLatestReply<WishingPoolState>();
		pool.tools_num = change.tools_num;
		pool.fresh_remain_times = change.fresh_remain_times;
		pool.cur_wishing = change.cur_wishing;
		showText("show_activity.wishing_poor_refresh_ret_0");
	});
	subscribeToAcceptedReply<WishingToolsBought>([this](const WishingToolsBought &bought) {
		mutableLatestReply<WishingPoolState>().tools_num = bought.tools_num;
		showText("show_activity.wishing_poor_buy_tool_ret_0");
	});

	subscribeToAcceptedReply<LanternSubmitted>([this](const LanternSubmitted &reply) {
		mutableLatestReply<DoubleSevenState>().player_submit = reply.player_submit;
		mutableLatestReply<DoubleSevenState>().all_submit = reply.all_submit;
		showText("show_activity.seven_day_commit_suc");
	});

	subscribeToAcceptedReply<FingerGuessOpponentSought>([this](const FingerGuessOpponentSought &reply) {
		mutableLatestReply<FingerGuessEntered>().remain_times = reply.remain_times;
	});
	subscribeToAcceptedReply<HandShown>([](auto &) {}); // only reports refusals
}

void ActivityController::buyFund(const Activity &activity)
{
	the<GameSocket>().sendUnlessRepeated(BuyFund{activity.act_suite_id, activity.act_ins_id});
}

void ActivityController::enterBoxHunt(const Activity &activity)
{
	the<GameSocket>().sendUnlessRepeated(EnterBoxHunt{activity.act_suite_id, activity.act_ins_id});
}

void ActivityController::buyLimitedOffer()
{
	the<GameSocket>().sendUnlessRepeated(BuyLimitedOffer{});
}
