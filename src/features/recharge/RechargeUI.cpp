/*
 * Lists the store's offers, hands the tapped one to the store, and shows the VIP pages in their
 * place on request. The data is requested in onPullData, which names the two replies the screen
 * depends on. initUI builds the offer list and the pages, and both must exist before refresh,
 * which fills them from the controllers. The jump to the next VIP gift happens when the screen is
 * built and after a claim, but not in refresh, so fresh data leaves the player on the page he
 * chose.
 */
#include "features/recharge/RechargeUI.h"
#include "app/PlatformSdk.h"
#include "config/tables/RechargeCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/recharge/RechargeController.h"
#include "features/reward/RewardController.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"

namespace {
void renderOffer(ListItem &cell, const StoreOffer &offer)
{
	Layout &form = cell.load("ui/mail/rechargeItem");
	form.node("nodeCard").setVisible(offer.monthCard);
	form.node("nodeGold").setVisible(!offer.monthCard);
	form.node<Sprite>("sprItem").setFrame("cz_" + offer.row->icon + ".png");
	form.node<Label>("ttfName").setText(offer.row->title);
	form.node<Label>("ttfDesc").setText(offer.getDescription());
	form.node<Label>("ttfMoney").setText(std::to_string(offer.row->amount) + text("recharge.yuan"));
	form.node("nodeTuijian").setVisible(offer.isRecommended());
}
}

std::vector<int> RechargeUI::onPullData()
{
	if(fromTown) // the animation has to be chosen here, before the screen is built
		overrideAnimation(DialogInfo::Show::usual);
	the<RechargeController>().requestRechargeInfo();
	the<RewardController>().requestVipGiftStates();
	return replyCommandNumbers<RechargeState, VipState>();
}

void RechargeUI::initUI()
{
	onButton("onTequan", [this] { toggleVipPages(); });
	onButton("onPrevVip", [this] { vipPages->prevPage(); });
	on("onNextVip", [this] { vipPages->nextPage(); });

	offers =
		&List<StoreOffer>::createIn(node("nodeList"), {.repeat_x = 2, .repeat_y = 3, .direction = DIRECTION_VERTICAL});
	offers->renderItemHandler = renderOffer;
	offers->clickItemHandler = [this](const StoreOffer &offer, ListTap) { buyOffer(offer); };

	vipPages = std::make_unique<VipPages>(*this);
	// Fills the pages before the jump below, because turnToNextVipGift limits its target by the
	// number of pages.
	vipPages->refresh();
	turnToNextVipGift();

	refreshOnReplies<VipGiftClaimed>();
	keepSubscription(the<GameSocket>().subscribeTo<VipGiftClaimed>([this](const VipGiftClaimed &reply) {
		// A claim that failed leaves the player on its page.
		if(reply.ret == 0)
			turnToNextVipGift();
	}));
}

void RechargeUI::refresh()
{
	offers->set_data(listStoreOffers(the<RechargeController>().getRechargeInfo()));
	vipPages->refresh();
}

// Turns to the level after the gift that the player took last. If he has them all, turns to the next VIP level.
void RechargeUI::turnToNextVipGift()
{
	const auto &takenGifts = the<RewardController>().getVip().take_reward_list;
	const int level = the<RoleController>().get_vip();
	// Compares counts, as each level up to the player's has one gift. At VIP 3, the list {1, 2}
	// turns to page 3 and {1, 2, 3} turns to page 4. At VIP 0, the empty list counts as complete
	// and leads to page 1.
	const bool hasTakenAll = level == std::ssize(takenGifts);
	if(hasTakenAll)
		vipPages->turnToLevel(std::min(level + 1, vipPages->getHighestVipLevel()));
	else
		vipPages->turnToLevel(takenGifts.empty() ? 1 : takenGifts.back() + 1);
}

void RechargeUI::buyOffer(const StoreOffer &offer)
{
	the<SoundManager>().playButtonClickEffect();
	// Guests are turned away only from month cards. They can still buy gold.
	if(offer.monthCard && the<PlatformSdk>().is_guest_login())
		return showFailMsg(text("recharge.not_allowed_for_guest"));

	const StorePurchase purchase{.type = offer.monthCard ? RechargeType::eMonthCard : RechargeType::eNormal,
								 .order = the<RechargeController>().getRechargeInfo().order_id,
								 .amount = offer.row->amount,
								 .productId = offer.row->productId};
	// This closes the screen, so neither `offer` nor a member may be used afterwards. The purchase
	// is a local value and doesn't depend on the screen.
	the<RechargeController>().startPurchase(purchase, *this);
}

void RechargeUI::toggleVipPages()
{
	// The node itself holds the current state, so there is no separate flag to keep in step.
	const bool showsVipPages = node("nodeShow").visible(); // now the offers are visible
	node("nodeShow").setVisible(!showsVipPages);
	node("nodeDesc").setVisible(showsVipPages);
	node<Label>("ttfState").setText(text(showsVipPages ? "recharge.state2" : "recharge.state1"));
}
