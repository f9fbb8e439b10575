/*
 * Shows the rewards and rules of the day's small recharges, with one page for each recharge.
 * initUI fills in what all pages share; refresh doesn't renew it, so the offer must have arrived
 * by then. refresh and turnPage both go through showPageForRecharge, which stores the page in
 * m_curTime.
 */
#include "features/offers/SmallRechargeRewardUI.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/activity/Prizes.h"
#include "features/offers/OffersController.h"
#include "net/GameSocket.h"
#include "ui/Screens.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/PageList.h"

namespace {
const SmallRechargeState &getOffer()
{
	return the<OffersController>().getSmallRecharge();
}

// With 3 recharges a day and 2 remaining, the next is 3 - 2 + 1 = 2. With none remaining it is 4,
// one past the last page, so that page 3 also counts as received.
int getNextRechargeOfDay()
{
	return getOffer().times_per_day - getOffer().remain_times + 1;
}
}

std::vector<int> SmallRechargeRewardUI::onPullData()
{
	the<GameSocket>().send(RequestSmallRechargeState{});
	return replyCommandNumbers<SmallRechargeState>();
}

void SmallRechargeRewardUI::initUI()
{
	constexpr size_t MAX_PRIZES = 4;
	const SmallRechargeState &offer = getOffer();
	// A copy, because the list is cut to four prizes while the controller's offer must stay whole.
	RewardItems prizes = offer.rewards;
	if(prizes.size() > MAX_PRIZES)
		prizes.erase(prizes.begin() + MAX_PRIZES, prizes.end());
	showPrizes(node("nodeList"), prizes, {.size = 104, .centred = true});

	const auto &start = offer.start_time, &end = offer.end_time;
	node<Label>("labelMoneyNeed").setText(std::to_string(offer.money_need));
	node<Label>("labelActivityOpenTime")
		.setText(text("show_activity.small_recharge_open_time", start.month, start.day, start.hour, start.minute,
					  end.month, end.day, end.hour, end.minute));

	node<Label>("labelRules1")
		.setText(text("show_activity.small_recharge_rules_1", offer.money_need, offer.times_per_day));
	node<Label>("labelRules2").setText(text("show_activity.small_recharge_rules_2", offer.money_need));
	node<Label>("labelRules3")
		.setText(text("show_activity.small_recharge_rules_3", offer.money_need, offer.times_per_day));
	Node &rules = node("nodeRules");
	blockTouchesWhileVisible(rules);
	rules.setVisible(false);

	on("onPreChapter", [this] { turnPage(-1); });
	on("onNextChapter", [this] { turnPage(1); });
	// The capture refers to the node itself, not to the local name, so it stays valid after initUI
	// returns.
	onButton("onRules", [&rules] { rules.setVisible(true); });
	onButton("onCloseRules", [&rules] { rules.setVisible(false); });
	onButton("onRecharge", [] {
		closeDlg();
		the<Screens>().show("RechargeUI");
	});
}

void SmallRechargeRewardUI::refresh()
{
	// Later refreshes keep the page that the player has turned to.
	const bool isFirstPage = m_curTime == 0;
	showPageForRecharge(isFirstPage ? getNextRechargeOfDay() : m_curTime);
}

void SmallRechargeRewardUI::showPageForRecharge(int rechargeOfDay)
{
	// The inner max matters when times_per_day is 0: std::clamp requires an upper limit that isn't
	// below the lower one.
	m_curTime = std::clamp(rechargeOfDay, 1, std::max(1, getOffer().times_per_day));
	node<Label>("labelTimes").setText(text("show_activity.small_recharge_the_times", m_curTime));
	node<Sprite>("sprTimes").setFrame("common_zhandouli" + std::to_string(m_curTime) + ".png");
	node("nodeHaveGot").setVisible(m_curTime < getNextRechargeOfDay());
	node<Label>("labelRemainTimes").setText(std::to_string(getOffer().remain_times));
}

void SmallRechargeRewardUI::turnPage(int step)
{
	if(beginPageTurn(m_curTime, step, getOffer().times_per_day))
		showPageForRecharge(m_curTime + step);
}
