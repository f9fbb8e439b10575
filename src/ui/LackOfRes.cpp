/*
 * Answers a shortage with an alert or a list of sources. Gold, level and stamina have their own
 * answers, and other kinds go to SourceFinder. Stamina from the bag or from friends is offered at
 * once, but buying needs a count from the server, so that path locks the screen and continues in
 * an event handler.
 */
#include "ui/LackOfRes.h"
#include "core/Enums.h"
#include "features/friend/FriendController.h"
#include "features/pack/PackController.h"
#include "features/recharge/RechargeController.h"
#include "features/role/BuyPsUI.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/SourceFinder.h"

namespace {
constexpr int STAMINA_GOODS_PREFIX = 851004; // the first digits of the ids of stamina items
constexpr int RECEIVED_STAMINA_TAB = 3; // on the friends' screen

// Waits for the server's reply on how often stamina can still be bought. Ends when the screen lock of this request is
// removed.
struct StaminaRequest {
	Subscription answer;
};

const DATA_GOODS_BRIEF *findBestStaminaItem()
{
	const DATA_GOODS_BRIEF *best = nullptr;
	for(auto &[cell, item] : the<PackController>().getGoodsList()) {
		// Dropping the last two digits leaves the prefix: 85100412 / 100 is 851004. Among the
		// matches, the highest id wins.
		const bool isStaminaItem = item.goods_id / 100 == STAMINA_GOODS_PREFIX;
		if(isStaminaItem && (!best || item.goods_id > best->goods_id))
			best = &item;
	}
	return best;
}

void askToBuyStamina()
{
	Node &lock = the<ScreenLock>().showLoadingEffect();
	auto &answer = the<StaminaRequest>().answer;
	// Registered before the request is sent, so the reply can't come too early.
	answer = the<Event>().Register(FINISH_PULL_PS_DATA, [](const StaminaTerms &) {
		the<ScreenLock>().unlockScreen();
		if(the<RoleController>().get_buy_ps_remain_times() > 0)
			BuyPsUI::showDlg(text("alert.lack_of_ps"));
		else
			the<SourceFinder>().showSources(LackOfResType::ePs);
	});
	// Ends the subscription with the lock, so a reply that comes later opens nothing.
	lock.onLeft = [] { the<StaminaRequest>().answer.cancel(); };
	the<RoleController>().request_buy_ps_remain_times();
}
}

void showLackOfResAlert(int kind)
{
	switch(kind) {
	case LackOfResType::eGold: return the<RechargeController>().showRechargeAlert();
	case LackOfResType::eLevel: return showFailMsg(text("alert.lack_of_level"));
	case LackOfResType::ePs: return showLackOfPsAlert();
	default: showLackOfResCfgAlert(kind);
	}
}

void showLackOfResCfgAlert(int kind, int goodsId)
{
	the<SourceFinder>().showSources(kind, goodsId);
}

void showLackOfPsAlert(bool mentionsLack)
{
	// Capturing by reference is fine here, since ask runs only before this function returns; the
	// callbacks passed to it live longer and capture by value.
	const auto ask = [&](const char *question, std::function<void()> onConfirmed) {
		const std::string lack = mentionsLack ? text("alert.lack_of_ps") + "，" : "";
		showAlert(AlertOKCancel{.content = lack + text(question), .okCallback = std::move(onConfirmed)});
	};

	if(const DATA_GOODS_BRIEF *item = findBestStaminaItem())
		return ask("alert.ask_if_use_ps_goods", [id = item->id] { the<PackController>().use_goods(id, 1); });
	if(the<FriendController>().getMaxAddPS() > 0)
		return ask("alert.ask_if_get_friend_ps", [] { the<Screens>().show("FriendUI", {RECEIVED_STAMINA_TAB}); });
	// No question is asked on this path, so mentionsLack has no effect.
	askToBuyStamina();
}
