/*
 * Shows the current offer of two series, one for recharges and one for gold, on two pages with a
 * common clock. The offers are read from the record in OffersController, which its message
 * handlers keep up to date, and refresh draws them again after a recharge or purchase reply. The
 * time is handled apart from that: a new LimitedSale restarts the clock through showTimeLeft.
 * Buying and changing an offer just send messages, so the display changes when the server answers.
 */
#include "features/offers/LimitedTimePurchaseUI.h"
#include "core/Format.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "features/activity/Prizes.h"
#include "features/offers/OffersController.h"
#include "net/GameSocket.h"
#include "ui/ArtNum.h"
#include "ui/Dialog.h"
#include "ui/Formats.h"
#include "ui/Screens.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/PageList.h"

namespace {
const LimitedSale &getSale()
{
	return the<OffersController>().getLimitedSale();
}

// Shows the number in the middle of its parent, between the given texts.
void showAmount(Node &parent, int amount, Node *textBefore = nullptr, Node *textAfter = nullptr)
{
	constexpr float GAP = 8;
	parent.removeChildren();
	const auto number = getArtNum("common_zhandouli", amount);
	const float halfWidth = number->size().width / 2;
	// A number 100 wide is placed at x = -50. textBefore then goes 58 to the left of the parent's
	// x and textAfter 58 to the right, so both must lie in the same coordinate system as the
	// parent.
	number->setX(-halfWidth);
	parent.add(number);
	if(textBefore)
		textBefore->setX(parent.position().x - halfWidth - GAP);
	if(textAfter)
		textAfter->setX(parent.position().x + halfWidth + GAP);
}

// Shows the prizes in one row. If there are many, they are smaller.
void showOffer(Node &parent, const RewardItems &prizes)
{
	constexpr float ROW_WIDTH = 600, USUAL_DISTANCE = 136, USUAL_SIZE = 104;
	// At least one column, or an empty list of prizes would lead to a division by zero.
	const int columns = std::max<int>(1, prizes.size());
	// Up to four prizes keep the usual distance, as 600 / 4 = 150 is above 136. Six prizes get a
	// distance of 100, and their size shrinks by the same ratio to about 76.
	const float distance = std::min(USUAL_DISTANCE, ROW_WIDTH / columns);
	showPrizes(parent, prizes,
			   {.columns = columns,
				.pitch = {distance, 0},
				.size = USUAL_SIZE * distance / USUAL_DISTANCE,
				.centred = true,
				.name = PrizeLook::onRibbon});
}
}

std::vector<int> LimitedTimePurchaseUI::onPullData()
{
	the<GameSocket>().send(RequestLimitedSale{});
	return replyCommandNumbers<LimitedSale>();
}

void LimitedTimePurchaseUI::initUI()
{
	refreshOnReplies<LimitedRecharge, LimitedOfferBought>();
	// The handler takes the time from the message itself, so it doesn't matter whether the
	// controller has stored the new record yet.
	keepSubscription(
		the<GameSocket>().subscribeTo<LimitedSale>([this](const LimitedSale &newSale) { showTimeLeft(newSale); }));

	const LimitedSale &sale = getSale();
	showTimeLeft(sale);
	// Turning pages makes sense while both series have offers left. Otherwise the arrows are
	// hidden and the page set below stays.
	node("menuPageChange").setVisible(sale.remain_charge >= 1 && sale.remain_consume >= 1);
	setPage(sale.remain_charge < 1 ? GOLD_PAGE : RECHARGE_PAGE);
	on("onPreChapter", [this] { turnPage(-1); });
	on("onNextChapter", [this] { turnPage(1); });

	onButton("onChange", [] { the<GameSocket>().send(ChangeLimitedRecharge{}); });
	onButton("onBuy", [] { the<GameSocket>().sendUnlessRepeated(BuyLimitedOffer{}); });
	// After a purchase, a late second tap would buy the next offer, which may cost more.
	keepSubscription(
		the<GameSocket>().subscribeTo<LimitedOfferBought>([this](auto &) { ignoreImpatientTap(*dialog()); }));
	onButton("onRecharge", [] {
		closeDlg();
		the<Screens>().show("RechargeUI");
	});
}

void LimitedTimePurchaseUI::refresh()
{
	const LimitedSale &sale = getSale();
	const bool canRecharge = sale.remain_charge >= 1;
	node("nodeRecharging").setVisible(canRecharge);
	node("labelRecharged").setVisible(!canRecharge);
	showAmount(node("nodeChargeMoney"), sale.cur_charge_money, &node("nodeCharge"), &node("nodeTitle"));
	showOffer(node("nodeRechargeRewardList"), sale.cur_charge_rewards);

	const bool canPurchase = sale.remain_consume >= 1;
	node("nodePurchasing").setVisible(canPurchase);
	node("labelPurchased").setVisible(!canPurchase);
	showAmount(node("nodeConsumeGold"), sale.cur_consume_gold, &node("nodeConsume"));
	showOffer(node("nodePurchaseList"), sale.cur_consume_rewards);
}

void LimitedTimePurchaseUI::showTimeLeft(const LimitedSale &sale)
{
	// TimeLeft is created once and kept in the lambda, so later ticks measure from the moment the
	// message was handled. Rounding up shows 0.4 seconds as 1, and 0 appears when the time is
	// really over.
	const auto updateTime = [this, timeLeft = TimeLeft(sale.remain_sec)] {
		const auto time = seconds_to_DHMS(std::ceil(timeLeft.seconds()));
		const int64_t numbers[] = {time.days, time.hours, time.minutes, int64_t(time.seconds)};
		for(int i = 0; i < 4; i++) {
			// Children 1 to 4 of nodeTime must be labels in the order days, hours, minutes,
			// seconds. The cast doesn't check the type.
			auto *label = static_cast<Label *>(node("nodeTime").findChild(i + 1));
			label->setText(fillPlaceholders("%02d", {numbers[i]}));
		}
	};
	// An older clock would go on with its own end time and write to the same labels in turn with
	// the new one.
	node("nodeTime").stopActions();
	node("nodeTime").run(forever(sequence(call(updateTime), wait(1))));
	// Fills the labels at once instead of leaving the old text until the action first runs.
	updateTime();
}

void LimitedTimePurchaseUI::setPage(int newPage)
{
	page = newPage;
	node("nodeRecharge").setVisible(page == RECHARGE_PAGE);
	node("nodePurchase").setVisible(page == GOLD_PAGE);
	node("btnPre").setVisible(page == GOLD_PAGE);
	node("btnNext").setVisible(page == RECHARGE_PAGE);
}

void LimitedTimePurchaseUI::turnPage(int step)
{
	constexpr double SLIDE_SECONDS = 0.2;
	if(!beginPageTurn(page, step, PAGES))
		return;
	// Comes before the choice of newPage, which depends on the updated page.
	setPage(page + step);

	// The new page slides in from the side.
	Node &newPage = node(page == RECHARGE_PAGE ? "nodeRecharge" : "nodePurchase");
	// A slide that is still running would compete with the new one for the same x.
	newPage.stopActions();
	// Step 1 starts one list width to the right and step -1 one to the left; both end at x = 0.
	newPage.setX(step * node("nodeList").size().width);
	newPage.run(moveTo(SLIDE_SECONDS, {0, newPage.position().y}));
}
