/*
 * Connects the server's recharge messages to the screens and the payment platform. Incoming
 * messages update the stored state, open a confirmation or are passed on as payment statistics. A
 * purchase goes the other way: startPurchase hands type and order to the platform, closes the
 * screen and then opens the payment.
 */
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
	socket.on<PaymentCompleted>([](const PaymentCompleted &purchase) {
		the<PlatformSdk>().tdg_pay_statistics(purchase.order_id, purchase.iap_id, purchase.amount,
											  purchase.currency_type, purchase.virtual_currency_amount,
											  purchase.payment_type);
	});

	socket.on<RechargeState>([this](const RechargeState &reply) { info = reply; });
	socket.on<GoldRecharged>([](const GoldRecharged &purchase) { RechargeSuc::showDlg(purchase); });
	socket.on<MonthCardBought>([](const MonthCardBought &purchase) { MonthCardSuc::showDlg(purchase); });
}

void RechargeController::requestRechargeInfo()
{
	the<GameSocket>().send(RequestRechargeState{});
}

void RechargeController::showRechargeAlert(std::string questionText)
{
	// An empty question is replaced by the standard text.
	showAlert(AlertOKCancel{.content = questionText.empty() ? text("recharge.go_recharge") : std::move(questionText),
							.okContent = text("recharge.state2"),
							.okCallback = [] { the<Screens>().show("RechargeUI"); }});
}

void RechargeController::startPurchase(const StorePurchase &purchase, DialogUI &screen)
{
	if(!screen.isBuilt())
		return; // a second tap while the screen closes must not buy again

	auto &sdk = the<PlatformSdk>();
	// Type and order are set on the platform beforehand, since the call that opens the payment
	// passes only the amount and the product.
	sdk.set_recharge_type(purchase.type);
	sdk.set_new_order_id(purchase.order);
	screen.hideDlg();
	// The purchase is captured by value, because the caller's object may be gone when the
	// scheduled call runs.
	the<Scheduler>().scheduleOnce(
		[purchase] { the<PlatformSdk>().enterRechargeCenter(purchase.amount, purchase.productId); });
}
