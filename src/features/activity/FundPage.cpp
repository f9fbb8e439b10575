/*
 * Sells the fund and lists its rewards by level. The page reads the purchase and the number of
 * buyers from the event's counters, and a tap on the buy button goes through local checks before a
 * request is made. The rows take their lamp and text from the state of each reward tier.
 */
#include "core/Enums.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ActivityPage.h"
#include "features/activity/ActivityPages.h"
#include "features/recharge/RechargeController.h"
#include "features/role/RoleController.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/UnwantedTaps.h"

// The fund: the player pays once, and gets rewards at certain levels.
namespace {
constexpr int FUND_PRICE = 1000; // in gold

// The second counter of the event is 1 once this player has bought the fund.
bool hasBoughtFund(const Activity &fund)
{
	return eventCounter(fund, 2) == 1;
}

void tryToBuyFund(const Activity &fund)
{
	constexpr int REQUIRED_VIP_LEVEL = 2;
	const auto &role = the<RoleController>();
	// The first check that fails decides the message: a player with VIP level 1 and too little
	// gold is told about the level. VIP level 2 and 1000 gold are just enough.
	if(hasBoughtFund(fund))
		showFailMsg(text("show_activity.buy_fund_fail_5"));
	else if(role.get_vip() < REQUIRED_VIP_LEVEL)
		the<RechargeController>().showRechargeAlert(text("show_activity.vip_level_tip"));
	else if(role.get_gold() < FUND_PRICE)
		the<RechargeController>().showRechargeAlert(text("show_activity.not_enought_gold_tip"));
	else
		the<ActivityController>().buyFund(fund);
}

const char *lampFrame(TierState state)
{
	switch(state) {
	case TierState::claimable: return "fair_lamp_on.png";
	case TierState::claimed: return "fair_lamp_paid.png";
	// Each state other than claimable and claimed gets the unlit lamp.
	default: return "fair_lamp.png";
	}
}

void fillFundRow(Layout &row, const ActivityTier &tier, int)
{
	row.node<Sprite>("sprLamp").setFrame(lampFrame(tierState(tier)));
	row.node<Label>("ttfCondition").setText(text("show_activity.fund_get_condition", tier.level));
	// A tier without rewards still gets its lamp and condition, but front() below needs at least
	// one reward.
	if(tier.rewards.empty())
		return;
	// Only the first reward of the tier is shown, and its amount is labelled as gold.
	const RewardItem &reward = tier.rewards.front();
	showGoodTips({reward}, row.node("nodeReward"));
	row.node<Label>("ttfTitle").setText(std::to_string(reward.num) + text("common.gold"));
}
}

void showFund(ActivityPage &page)
{
	constexpr int ROW_HEIGHT = 78;
	page.setSubtitle(page.about.desc);
	Layout &form = page.addLayout("ui/showActivities/activityItemFund");
	form.node("nodeCurVipLv").add(getArtNum("common_zhandouli", the<RoleController>().get_vip()));
	form.node<Label>("ttfCurBuyNum").setText(text("show_activity.already_buy_nums", eventCounter(page.act, 1)));
	form.node<Label>("ttfPrice").setText(std::to_string(FUND_PRICE));

	onClick(form, "onBuy", [&page] { tryToBuyFund(page.act); });
	if(hasBoughtFund(page.act)) // perhaps by the first tap of a double tap
		ignoreImpatientTap(form.node("btnBuy"));

	page.showRewardTiers(form.node("nodeRows"), {"ui/showActivities/fundRewardItem", ROW_HEIGHT}, fillFundRow);
}
