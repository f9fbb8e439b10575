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
#include "features/offers/OffersController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"
#include "ui/Screens.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/HtmlText.h"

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

Markup listRewards(const RewardItems &rewards)
{
	Markup list;
	for(auto &reward : rewards)
		list += escapeTags(" ") + translateRewardItemToHtmlText(reward);
	return list;
}

void showLampGift(const LampGiftClaimed &gift)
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

void triggerActivityUpdate()
{
	the<Event>().Trigger(ON_UPDATE_ACTIVITY_INFO);
}
}

void ActivityController::start()
{
	auto &screens = the<Screens>();
	screens.registerScreen<ShowActivities>();
	screens.registerScreen<ActShowUI>();
	screens.registerScreen<ActivityRankUI>();
	screens.registerScreen<ActivityRechargeRankRewardUI>();

	the<SceneFeatures>().registerMode({SceneType::stChild}, [] { return std::make_shared<BoxHunt>(); });
	screens.registerScreen<BeatBadBoyAboutUI>();
	screens.registerScreen<BeatBadBoyRankUI>();
	screens.registerScreen<BeatBadBoyRewardUI>();

	subscribeToActivityList();
	subscribeToSlotLottery();
	subscribeToClaimedRewards();
	subscribeToRiverLamps();

	auto &socket = the<GameSocket>();
	socket.on<StandingOffers>([this](const StandingOffers &reply) { standingOffers = reply; });
	socket.on<ActivityRank>([this](const ActivityRank &reply) { ranking = reply; });
	socket.on<ActivityRankRewards>([this](const ActivityRankRewards &reply) { rankRewards = reply; });
	socket.on<ActivityDrops>([this](const ActivityDrops &reply) { drops = reply; });
	socket.on<BoxHuntEntered>([](const BoxHuntEntered &reply) { reportResult(reply); });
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

// ---------------------------------------------------------------- requests

void ActivityController::claimReward(const Activity &activity, int tierLevel)
{
	const bool isNewClaim = pendingClaims.addUnlessRepeated(
		{activity.act_suite_id, activity.act_ins_id, activity.act_temp_id, 0, tierLevel});
	if(isNewClaim)
		the<GameSocket>().send(
			ClaimActivityReward{activity.act_suite_id, activity.act_ins_id, activity.act_temp_id, tierLevel});
}

void ActivityController::claimTypedReward(const Activity &activity, int tierType, int tierLevel)
{
	const bool isNewClaim = pendingClaims.addUnlessRepeated(
		{activity.act_suite_id, activity.act_ins_id, activity.act_temp_id, tierType, tierLevel});
	if(isNewClaim)
		the<GameSocket>().send(ClaimTypedActivityReward{activity.act_suite_id, activity.act_ins_id,
														activity.act_temp_id, int16_t(tierType), tierLevel});
}

void ActivityController::buyFund(const Activity &activity)
{
	the<GameSocket>().sendUnlessRepeated(BuyFund{activity.act_suite_id, activity.act_ins_id});
}

void ActivityController::enterBoxHunt(const Activity &activity)
{
	the<GameSocket>().sendUnlessRepeated(EnterBoxHunt{activity.act_suite_id, activity.act_ins_id});
}

// ---------------------------------------------------------------- the list of events

void ActivityController::subscribeToActivityList()
{
	auto &socket = the<GameSocket>();
	socket.on<ActivityList>([this](const ActivityList &list) {
		activities.clear();
		for(auto &event : list.act_infos) {
			const auto waitingTimeCounter = findWaitingTimeCounter(event.act_temp_id);
			const int waitingSeconds = waitingTimeCounter ? eventCounter(event, *waitingTimeCounter) : 0;
			activities.push_back({event, TimeLeft(waitingSeconds)});
		}
	});

	socket.on<FundBought>([this](const FundBought &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("show_activity.buy_fund_suc"));
		for(auto &event : activities)
			if(isSameEventAndTemplate(event, reply.act_info))
				static_cast<DATA_ACT_INFO &>(event) = reply.act_info;
		triggerActivityUpdate();
	});

	socket.on<ActivityRestEnded>([this](const ActivityRestEnded &reply) {
		if(reportResult(reply))
			onWaitingTimeCleared(reply);
	});
}

// An event can have several records with different templates. This updates all of them.
void ActivityController::onWaitingTimeCleared(const ActivityRestEnded &reply)
{
	const bool isRiverLamps = reply.act_temp_id == ActivityKind::riverLamps;
	const size_t waitingTimeCounter = findWaitingTimeCounter(reply.act_temp_id).value_or(BOX_HUNT_WAITING_TIME);
	for(auto &event : activities) {
		if(!isSameEvent(event, reply))
			continue;
		setCounter(event, waitingTimeCounter, 0);
		if(isRiverLamps) // the reward of a lamp can be claimed after the waiting time
			event.exist_untakereward |= 1;
	}

	triggerActivityUpdate();
	showMsg(text("show_activity.confirm_clear_cd_success"));
}

// ---------------------------------------------------------------- rewards

void ActivityController::subscribeToClaimedRewards()
{
	auto &socket = the<GameSocket>();
	socket.on<ActivityRewardClaimed>([this](const ActivityRewardClaimed &reply) {
		pendingClaims.takeAnsweredRequest();
		if(!reportResult(reply))
			return;
		markClaimed(reply, [&](const ActivityTier &tier) { return tier.level == reply.level; });
		the<OffersController>().markOneYuanRewardClaimed(reply);
		showRewardMsg(reply.rewards);
		triggerActivityUpdate();
	});

	socket.on<TypedActivityRewardClaimed>([this](const TypedActivityRewardClaimed &reply) {
		pendingClaims.takeAnsweredRequest();
		if(!reportResult(reply))
			return;
		markClaimed(reply,
					[&](const ActivityTier &tier) { return tier.type == reply.type && tier.level == reply.level; });
		showRewardMsg(reply.rewards);
		triggerActivityUpdate();
	});

	socket.on<OldGoodsTraded>([](const OldGoodsTraded &reply) {
		if(!reportResult(reply))
			return;
		ignoreImpatientTap(*the<Theatre>().stage()); // a second tap would find nothing left to trade
		showMsg(markup("show_activity.13437_ok", listRewards(reply.del_rewards), listRewards(reply.add_rewards)));
	});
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

void ActivityController::subscribeToRiverLamps()
{
	auto &socket = the<GameSocket>();
	socket.on<LampFloated>([this](const LampFloated &lamp) {
		if(!reportResult(lamp))
			return;
		for(auto &event : activities)
			if(isSameEvent(event, lamp)) {
				setCounter(event, FLOATED_LAMP, lamp.fete_type);
				setCounter(event, RIVER_LAMPS_WAITING_TIME, lamp.remain_cd);
			}
	});

	socket.on<LampGiftClaimed>([this](const LampGiftClaimed &gift) {
		if(!reportResult(gift))
			return;
		for(auto &event : activities)
			if(isSameEvent(event, gift)) {
				event.exist_untakereward = 0;
				setCounter(event, FLOATED_LAMP, 0);
			}
		// Update the list now, not when the alert closes: if another alert replaces it, its callback is never called.
		triggerActivityUpdate();
		showLampGift(gift);
	});
}

void ActivityController::subscribeToSlotLottery()
{
	auto &socket = the<GameSocket>();
	socket.on<SlotLottery>([this](const SlotLottery &reply) {
		slotLottery = reply;
		lastSlotDraw = {};
		the<Event>().Trigger(MAINUI_MISC_NUM_CHANGE, 0, 0);
	});
	socket.on<SlotDrawn>([this](const SlotDrawn &drawn) {
		// A refusal also contains the current state.
		lastSlotDraw = drawn;
		slotLottery.total_gold = drawn.total_gold;
		slotLottery.state = drawn.state;
		reportResult(drawn);
		the<Event>().Trigger(MAINUI_MISC_NUM_CHANGE, 0, 0);
	});
}
