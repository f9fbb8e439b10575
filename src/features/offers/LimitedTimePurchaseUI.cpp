#include "features/offers/LimitedTimePurchaseUI.h"
#include "core/Format.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "features/activity/ActivityController.h"
#include "features/activity/Prizes.h"
#include "net/GameSocket.h"
#include "ui/ArtNum.h"
#include "ui/Dialog.h"
#include "ui/Formats.h"
#include "ui/NodeTools.h"
#include "ui/Screens.h"
#include "ui/widgets/PageList.h"

namespace {
constexpr int PAGES = 2;

const LimitedSale &sale()
{
	return the<ActivityController>().latestReply<LimitedSale>();
}

// Shows the number centred on the place, with the given texts on both sides.
void showAmount(Node &place, int amount, Node *before = nullptr, Node *after = nullptr)
{
	constexpr float GAP = 8;
	place.removeChildren();
	const auto number = getArtNum("common_zhandouli", amount);
	const float half = number->size().width / 2;
	number->setX(-half);
	place.add(number);
	if(before)
		before->setX(place.position().x - half - GAP);
	if(after)
		after->setX(place.position().x + half + GAP);
}

void showOffer(Node &place, const RewardItems &prizes)
{
	constexpr float ROOM = 600, PITCH = 136, ICON = 104;
	const int columns = std::max<int>(1, prizes.size());
	const float pitch = std::min(PITCH, ROOM / columns);
	showPrizes(place, prizes,
			   {.columns = columns,
				.pitch = {pitch, 0},
				.size = ICON * pitch / PITCH,
				.centred = true,
				.name = PrizeLook::onRibbon});
}
}

std::vector<int> LimitedTimePurchaseUI::onPullData()
{
	the<GameSocket>().send(AskLimitedSale{});
	return replyCommandNumbers<LimitedSale>();
}

void LimitedTimePurchaseUI::initUI()
{
	refreshOnReplies<LimitedRecharge, LimitedOfferBought>();
	keepSubscription(
		the<GameSocket>().subscribeTo<LimitedSale>([this](const LimitedSale &told) { showTimeLeft(told); }));
	showTimeLeft(sale());
	node("menuPageChange").setVisible(sale().remain_charge >= 1 && sale().remain_consume >= 1);
	setPage(sale().remain_charge < 1 ? 2 : 1);
	on("onPreChapter", [this] { turnPage(-1); });
	on("onNextChapter", [this] { turnPage(1); });
	onButton("onChange", [] { the<GameSocket>().send(ChangeLimitedRecharge{}); });
	onButton("onBuy", [] { the<ActivityController>().buyLimitedOffer(); });
	// After a purchase, a late second tap would buy the next offer, which may cost more.
	keepSubscription(
		the<GameSocket>().subscribeTo<LimitedOfferBought>([this](auto &) { ignoreTapAfterReply(*dialog()); }));
	onButton("onRecharge", [] {
		closeDlg();
		the<Screens>().show("RechargeUI");
	});
}

void LimitedTimePurchaseUI::refresh()
{
	const LimitedSale &now = sale();
	const bool recharging = now.remain_charge >= 1, purchasing = now.remain_consume >= 1;
	node("nodeRecharging").setVisible(recharging);
	node("labelRecharged").setVisible(!recharging);
	node("nodePurchasing").setVisible(purchasing);
	node("labelPurchased").setVisible(!purchasing);
	showAmount(node("nodeChargeMoney"), now.cur_charge_money, &node("nodeCharge"), &node("nodeTitle"));
	showOffer(node("nodeRechargeRewardList"), now.cur_charge_rewards);
	showAmount(node("nodeConsumeGold"), now.cur_consume_gold, &node("nodeConsume"));
	showOffer(node("nodePurchaseList"), now.cur_consume_rewards);
}

void LimitedTimePurchaseUI::showTimeLeft(const LimitedSale &told)
{
	const auto show = [this, left = TimeLeft(told.remain_sec)] {
		const auto parts = seconds_to_DHMS(std::ceil(left.seconds()));
		const int64_t numbers[] = {parts.days, parts.hours, parts.minutes, int64_t(parts.seconds)};
		for(int i = 0; i < 4; i++)
			static_cast<Label *>(node("nodeTime").findChild(i + 1))->setText(fillPlaceholders("%02d", {numbers[i]}));
	};
	node("nodeTime").stopActions();
	node("nodeTime").run(forever(sequence(call(show), wait(1))));
	show();
}

void LimitedTimePurchaseUI::setPage(int to)
{
	page = to;
	node("nodeRecharge").setVisible(page == 1);
	node("nodePurchase").setVisible(page == PAGES);
	node("btnPre").setVisible(page == PAGES);
	node("btnNext").setVisible(page == 1);
}

void LimitedTimePurchaseUI::turnPage(int step)
{
	constexpr double TURN = 0.2;
	if(!checkPageExists(page, step, PAGES))
		return;
	setPage(page + step);
	Node &shown = node(page == 1 ? "nodeRecharge" : "nodePurchase");
	const Vec2 place = shown.position();
	shown.stopActions();
	shown.setX(step * node("nodeList").size().width);
	shown.run(moveTo(TURN, {0, place.y}));
}
