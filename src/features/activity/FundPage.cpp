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

// The fund: the player pays once, and gets rewards at certain levels.
namespace {
constexpr int PRICE = 1000, VIP = 2; // price in gold, and the VIP level that the player needs

void tryToBuyFund(const Activity &fund)
{
	const auto &role = the<RoleController>();
	if(eventCounter(fund, 2) == 1)
		showFailMsg(text("show_activity.buy_fund_fail_5"));
	else if(role.get_vip() < VIP)
		the<RechargeController>().showRechargeAlert(text("show_activity.vip_level_tip"));
	else if(role.get_gold() < PRICE)
		the<RechargeController>().showRechargeAlert(text("show_activity.not_enought_gold_tip"));
	else
		the<ActivityController>().buyFund(fund);
}

const char *lampFrame(TierState state)
{
	return state == TierState::claimable ? "fair_lamp_on.png"
		   : state == TierState::claimed ? "fair_lamp_paid.png"
										 : "fair_lamp.png";
}
}

void showFund(ActivityPage &page)
{
	constexpr int HEIGHT = 78;
	page.setSubtitle(page.about.desc);
	Layout &form = page.addLayout("ui/showActivities/activityItemFund");
	form.node("nodeCurVipLv").add(getArtNum("common_zhandouli", the<RoleController>().get_vip()));
	form.node<Label>("ttfCurBuyNum").setText(text("show_activity.already_buy_nums", eventCounter(page.act, 1)));
	form.node<Label>("ttfPrice").setText(std::to_string(PRICE));
	onClick(form, "onBuy", [&page] { tryToBuyFund(page.act); });
	if(eventCounter(page.act, 2) == 1) // already bought, perhaps by the first tap of a double tap
		ignoreTapAfterReply(form.node("btnBuy"));
	page.showRewardTiers(
		form.node("nodeRows"), {"ui/showActivities/fundRewardItem", HEIGHT},
		[](Layout &row, const ActivityTier &tier, int) {
			row.node<Sprite>("sprLamp").setFrame(lampFrame(tierState(tier)));
			row.node<Label>("ttfCondition").setText(text("show_activity.fund_get_condition", tier.level));
			if(tier.rewards.empty())
				return;
			showGoodTips({tier.rewards.front()}, row.node("nodeReward"));
			row.node<Label>("ttfTitle").setText(std::to_string(tier.rewards.front().num) + text("common.gold"));
		});
}
