/*
 * Runs the screen of the one-yuan gift: it requests the gift's state, starts the purchase and
 * lists the tiers to claim. onPullData sends the request, and refresh draws period, button and
 * tiers from the gift that OffersController keeps. The event, fixed in the constructor, goes into
 * both the request and the claims. initUI must run before refresh, because it creates the list
 * that refresh fills.
 */
#include "features/offers/OneRmbActUI.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/activity/ActivityController.h"
#include "features/activity/Prizes.h"
#include "features/offers/OffersController.h"
#include "features/offers/SmallGift.h"
#include "features/recharge/RechargeController.h"
#include "net/GameSocket.h"
#include "ui/widgets/ClaimRow.h"

namespace {
// Gold glows golden whatever glowQuality would give for its position.
int getGiftGlowQuality(const RewardItem &prize, int position)
{
	return prize.type == RewardType::eGold ? GoodQuality::GOLDEN : glowQuality(prize, position);
}
}

OneRmbActUI::OneRmbActUI(const ScreenArg &arg) : event(getPassedOrOfferedEvent(arg, ActivityKind::oneYuan)) {}

std::vector<int> OneRmbActUI::onPullData()
{
	the<GameSocket>().send(RequestOneYuanGift{event.act_suite_id, event.act_ins_id});
	return replyCommandNumbers<OneYuanGift>();
}

void OneRmbActUI::initUI()
{
	onButton("onRecharge", [this] {
		// Read at the tap and not when the screen is built, so the order id belongs to the latest
		// gift data.
		const std::string &order = the<OffersController>().getOneYuanGift().order_id;
		the<RechargeController>().startPurchase({.order = order, .amount = 1}, *this);
	});

	// Rows ignore taps, since claiming goes through the onClaim handler that renderGift passes on.
	gifts = &List<ActivityTier>::createIn(node("nodeReward"),
										  {.repeat_y = 2, .direction = DIRECTION_VERTICAL, .enable_click = false});
	gifts->renderItemHandler = [this](ListItem &cell, const ActivityTier &tier) { renderGift(cell, tier); };
	keepSubscription(the<Event>().Register(ON_UPDATE_ACTIVITY_INFO, [this] { refresh(); }));
}

void OneRmbActUI::renderGift(ListItem &cell, const ActivityTier &tier)
{
	Layout &row = cell.load("ui/showActivities/yiyuanRewardItem");
	const TierState state = tierState(tier);
	// Copies the level, because the reference to the tier may not outlive the drawing of the row.
	const auto claim = [this, level = tier.level] { the<ActivityController>().claimReward(event, level); };
	showClaimState(
		row,
		{.isClaimable = state == TierState::claimable, .isClaimed = state == TierState::claimed, .onClaim = claim});
	row.node<Label>("ttfLevel").setText(text("show_activity.oneyuan_level", tier.level));
	showPrizes(
		row.node("nodeReward"), tier.rewards,
		{.columns = 5, .pitch = {76, 0}, .size = 68, .name = PrizeLook::none, .getGlowQuality = getGiftGlowQuality});
}

void OneRmbActUI::refresh()
{
	const auto &gift = the<OffersController>().getOneYuanGift();
	node<Label>("ttfTime").setText(formatPeriod(gift.start_time, gift.end_time));
	// A charge_show of 0 means that nothing can be bought any more: the button is disabled and the
	// state text changes to match.
	node<MenuItem>("btnRecharge").setEnabled(gift.charge_show != 0);
	node<Label>("ttfState")
		.setText(text(gift.charge_show ? "show_activity.oneyuan_ing" : "show_activity.ten_yuan_activity_done"));
	gifts->set_data(gift.act_reward_infos);
	gifts->refresh();
}
