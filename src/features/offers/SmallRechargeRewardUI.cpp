#include "features/offers/SmallRechargeRewardUI.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "features/activity/ActivityController.h"
#include "features/activity/Prizes.h"
#include "net/GameSocket.h"
#include "ui/Screens.h"
#include "ui/widgets/PageList.h"

namespace {
const SmallRecharge &offer()
{
	return the<ActivityController>().latestReply<SmallRecharge>();
}

int getNextRechargeOfDay()
{
	return offer().times_per_day - offer().remain_times + 1;
}
}

std::vector<int> SmallRechargeRewardUI::onPullData()
{
	the<GameSocket>().send(AskSmallRecharge{});
	return replyCommandNumbers<SmallRecharge>();
}

void SmallRechargeRewardUI::initUI()
{
	constexpr size_t SHOWN = 4;
	const SmallRecharge &told = offer();
	const auto &from = told.start_time, &to = told.end_time;
	RewardItems prizes = told.rewards;
	if(prizes.size() > SHOWN)
		prizes.erase(prizes.begin() + SHOWN, prizes.end());
	showPrizes(node("nodeList"), prizes, {.size = 104, .centred = true});
	node<Label>("labelMoneyNeed").setText(std::to_string(told.money_need));
	node<Label>("labelActivityOpenTime")
		.setText(text("show_activity.small_recharge_open_time", from.month, from.day, from.hour, from.minute, to.month,
					  to.day, to.hour, to.minute));
	node<Label>("labelRules1")
		.setText(text("show_activity.small_recharge_rules_1", told.money_need, told.times_per_day));
	node<Label>("labelRules2").setText(text("show_activity.small_recharge_rules_2", told.money_need));
	node<Label>("labelRules3")
		.setText(text("show_activity.small_recharge_rules_3", told.money_need, told.times_per_day));
	Node &rules = node("nodeRules"); // while the rules are visible, they block touches on everything behind them
	rules.addTouchListener({.began = [&rules](const Touch &) { return rules.visibleInTree(); }});
	rules.setVisible(false);
	on("onPreChapter", [this] { turnPage(-1); });
	on("onNextChapter", [this] { turnPage(1); });
	onButton("onRules", [&rules] { rules.setVisible(true); });
	onButton("onCloseRules", [&rules] { rules.setVisible(false); });
	onButton("onRecharge", [] {
		closeDlg();
		the<Screens>().show("RechargeUI");
	});
}

void SmallRechargeRewardUI::refresh()
{
	showPageForRecharge(m_curTime ? m_curTime : getNextRechargeOfDay());
}

void SmallRechargeRewardUI::showPageForRecharge(int rechargeOfDay)
{
	m_curTime = std::clamp(rechargeOfDay, 1, std::max(1, offer().times_per_day));
	node<Label>("labelTimes").setText(text("show_activity.small_recharge_the_times", m_curTime));
	node<Sprite>("sprTimes").setFrame("common_zhandouli" + std::to_string(m_curTime) + ".png");
	node("nodeHaveGot").setVisible(m_curTime < getNextRechargeOfDay());
	node<Label>("labelRemainTimes").setText(std::to_string(offer().remain_times));
}

void SmallRechargeRewardUI::turnPage(int step)
{
	if(checkPageExists(m_curTime, step, offer().times_per_day))
		showPageForRecharge(m_curTime + step);
}
