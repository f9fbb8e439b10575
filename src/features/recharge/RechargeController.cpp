#include "features/recharge/RechargeController.h"
#include "app/PlatformSdk.h"
#include "core/MultiLang.h"
#include "core/Scheduler.h"
#include "features/recharge/PurchaseUI.h"
#include "features/recharge/RechargeUI.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"

void RechargeController::start()
{
	the<Screens>().registerScreen<RechargeUI>();
	auto &socket = the<GameSocket>();
	socket.on<SCMD13014>([](const SCMD13014 &paid) {
		the<PlatformSdk>().tdg_pay_statistics(paid.order_id, paid.iap_id, paid.amount, paid.currency_type,
											  paid.virtual_currency_amount, paid.payment_type);
	});
	socket.on<SCMD13015>([this](const SCMD13015 &reply) { info = reply; });
	socket.on<SCMD13016>([](const SCMD13016 &bought) { RechargeSuc::showDlg(bought); });
	socket.on<SCMD13017>([](const SCMD13017 &bought) { MonthCardSuc::showDlg(bought); });
}

void RechargeController::requestRechargeInfo()
{
	the<GameSocket>().send(CCMD13015{});
}

void RechargeController::showRechargeAlert(std::string questionText)
{
	showAlert(AlertOKCancel{.content = questionText.empty() ? text("recharge.go_recharge") : std::move(questionText),
							.okContent = text("recharge.state2"),
							.okCallback = [] { the<Screens>().show("RechargeUI"); }});
}

void RechargeController::startPurchase(const StorePurchase &purchase, DialogUI &screen)
{
	if(!screen.isBuilt())
		return; // a second tap while the screen closes must not buy again
	auto &sdk = the<PlatformSdk>();
	sdk.set_recharge_type(purchase.type);
	sdk.set_new_order_id(purchase.order);
	screen.hideDlg();
	the<Scheduler>().scheduleOnce(
		[purchase] { the<PlatformSdk>().enterRechargeCenter(purchase.amount, purchase.productId); });
}
