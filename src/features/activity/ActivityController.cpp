/*
 * Connects the activity centre to the server: start() registers the screens and subscribes to the
 * replies, and the public request methods send what the player asks for. Replies end up in the
 * controller's members, which screens read through the getters. Replies that report a result go
 * through reportResult first, and a failed one changes no event. Where a handler triggers
 * ON_UPDATE_ACTIVITY_INFO, it has changed `activities` before, so listeners read the new state.
 * Both kinds of reward claims share pendingClaims, which holds back a repeated claim until its
 * reply has arrived.
 */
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
#include "features/offers/OffersController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"
#include "ui/Screens.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/HtmlText.h"

namespace {
Markup listRewards(const RewardItems &rewards)
{
	// Each reward gets a space in front, so the list can directly follow other text. Without
	// rewards the result is empty.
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
	// Moves the text left by half its width and up by half its height. A text of 200 by 48 is
	// placed at (-100, 24).
	content->setPosition(-content->size().width / 2, content->size().height / 2);

	// showAlert returns null if no alert appears. The rewards are then shown as a plain message,
	// so that the player still learns of them, though without the points.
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
	// Other code opens these screens by their NAME, so they must be registered before the first
	// button of an event is tapped.
	auto &screens = the<Screens>();
	screens.registerScreen<ShowActivities>();
	screens.registerScreen<ActShowUI>();
	screens.registerScreen<ActivityRankUI>();
	screens.registerScreen<ActivityRechargeRankRewardUI>();
	registerBoxHunt();

	subscribeToActivityList();
	subscribeToClaimedRewards();
	subscribeToRiverLamps();

	auto &socket = the<GameSocket>();
	// The handlers below replace the whole stored reply and merge nothing. They capture `this`, so
	// the controller must exist as long as the socket can call them.
	socket.on<StandingOffers>([this](const StandingOffers &reply) { standingOffers = reply; });
	socket.on<ActivityRank>([this](const ActivityRank &reply) { ranking = reply; });
	socket.on<ActivityRankRewards>([this](const ActivityRankRewards &reply) { rankRewards = reply; });
	socket.on<ActivityDrops>([this](const ActivityDrops &reply) { drops = reply; });
	socket.on<BoxHuntEntered>([](const BoxHuntEntered &reply) { reportResult(reply); });
}

bool ActivityController::isActivityOpen(int activity) const
{
	// An event can belong to several suites. One open suite that contains it is enough, so a
	// closed one doesn't end the search.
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
	// The 0 stands where claimTypedReward puts the tier's type, because both methods share one
	// list of five-number keys.
	const bool isNewClaim = pendingClaims.addUnlessRepeated(
		{activity.act_suite_id, activity.act_ins_id, activity.act_temp_id, 0, tierLevel});
	if(isNewClaim)
		the<GameSocket>().send(
			ClaimActivityReward{activity.act_suite_id, activity.act_ins_id, activity.act_temp_id, tierLevel});
}

void ActivityController::claimTypedReward(const Activity &activity, int tierType, int tierLevel)
{
	// The type is part of the key, so level 3 of type 1 and level 3 of type 2 are separate claims
	// and can both be pending.
	const bool isNewClaim = pendingClaims.addUnlessRepeated(
		{activity.act_suite_id, activity.act_ins_id, activity.act_temp_id, tierType, tierLevel});
	if(isNewClaim)
		the<GameSocket>().send(ClaimTypedActivityReward{activity.act_suite_id, activity.act_ins_id,
														activity.act_temp_id, int16_t(tierType), tierLevel});
}

void ActivityController::buyFund(const Activity &activity)
{
	// Doesn't use pendingClaims, whose entries are taken out only by the two replies to reward
	// claims.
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
	socket.on<ActivityList>([this](const ActivityList &list) { activities.replaceAll(list); });

	socket.on<FundBought>([this](const FundBought &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("show_activity.buy_fund_suc"));
		// The reply contains the fund's complete new record, so nothing has to be worked out here.
		// It must be stored before the update is triggered.
		activities.replace(reply.act_info);
		triggerActivityUpdate();
	});

	socket.on<ActivityRestEnded>([this](const ActivityRestEnded &reply) {
		if(!reportResult(reply))
			return;
		activities.clearWaitingTime(reply);
		triggerActivityUpdate();
		showMsg(text("show_activity.confirm_clear_cd_success"));
	});
}

// ---------------------------------------------------------------- rewards

void ActivityController::subscribeToClaimedRewards()
{
	auto &socket = the<GameSocket>();
	socket.on<ActivityRewardClaimed>([this](const ActivityRewardClaimed &reply) {
		// Comes before the check of the result, because a refused claim has been answered, too. If
		// its entry stayed, the player couldn't claim this reward again.
		pendingClaims.takeAnsweredRequest();
		if(!reportResult(reply))
			return;
		activities.markClaimed(reply);
		// OffersController keeps its own state of the one yuan offer, so it has to hear of the
		// claim before the listeners are told to update.
		the<OffersController>().markOneYuanRewardClaimed(reply);
		showRewardMsg(reply.rewards);
		triggerActivityUpdate();
	});

	socket.on<TypedActivityRewardClaimed>([this](const TypedActivityRewardClaimed &reply) {
		// As above, the request is taken out even if the server refused it. Each reply must do
		// this exactly once, since the call names no particular claim.
		pendingClaims.takeAnsweredRequest();
		if(!reportResult(reply))
			return;
		activities.markClaimed(reply);
		showRewardMsg(reply.rewards);
		triggerActivityUpdate();
	});

	socket.on<OldGoodsTraded>([](const OldGoodsTraded &reply) {
		if(!reportResult(reply))
			return;
		ignoreImpatientTap(*the<Theatre>().stage()); // a second tap would find nothing left to trade
		// The order of the two lists matters to the text: first what the player gave away, then
		// what came in return.
		showMsg(markup("show_activity.13437_ok", listRewards(reply.del_rewards), listRewards(reply.add_rewards)));
	});
}

void ActivityController::subscribeToRiverLamps()
{
	auto &socket = the<GameSocket>();
	socket.on<LampFloated>([this](const LampFloated &lamp) {
		if(reportResult(lamp))
			activities.floatLamp(lamp);
	});

	socket.on<LampGiftClaimed>([this](const LampGiftClaimed &gift) {
		if(!reportResult(gift))
			return;
		activities.removeLamp(gift);
		// Update the list now, not when the alert closes: if another alert replaces it, its callback is never called.
		triggerActivityUpdate();
		showLampGift(gift);
	});
}
