#include "harness/StoreBox.h"
#include "app/phone/PhoneCallbacks.h"
#include "config/GameCfg.h"
#include "core/Format.h"
#include "core/Scheduler.h"
#include "core/Texts.h"
#include "engine/Http.h"
#include "ui/AlertManager.h"

namespace {
constexpr int TRIALS = 5, TIMEOUT = 10;
constexpr double PAUSE = 2; // seconds until the next attempt if the operator doesn't answer
constexpr const char *REFUSED = "1";
}

bool StoreBox::hasStore() const
{
	return !the<GameCfg>().purchaseNotificationURL.empty();
}

NativeAnswer StoreBox::callStaticMethod(const NativeCall &call)
{
	const std::string method = call.method;
	const auto number = [&] { return std::get<int>(call.arguments.at(0).second); };
	if(method == "set_recharge_type")
		next.type = number();
	else if(method == "set_new_order_id")
		next.id = std::get<std::string>(call.arguments.at(0).second);
	else if(method == "sdk_enterRechargeCenter") {
		next.amount = call.arguments.empty() ? 0 : number();
		showPaymentAlert(next);
	} else
		return {};
	return {true};
}

// If the player closes the alert, the game gets no answer.
void StoreBox::showPaymentAlert(const Order &order)
{
	showAlert(AlertOKCancel{.content = fillPlaceholders("测试商店：支付%d元？", {order.amount}),
							.okContent = "支付",
							.cancelContent = "拒绝",
							.inFights = true,
							.okCallback = [order] { reportPayment(order, TRIALS); },
							.cancelCallback = [] { platform_sdk_iosCallback("purchase_result", {REFUSED}); },
							.btnCloseVisible = true});
}

// Repeats the report until the operator answers. This is safe, since the operator recognises an order that was reported
// before.
void StoreBox::reportPayment(const Order &order, int attemptsLeft)
{
	the<Http>().perform(
		{.url = the<GameCfg>().purchaseNotificationURL,
		 .post = fillPlaceholders("order=%s&amount=%d&type=%d", {encodeUrlValue(order.id), order.amount, order.type}),
		 .timeoutSeconds = TIMEOUT,
		 .complete = [=](const HttpAnswer &answer) {
			 if(answer.status == 200)
				 handlePhoneEvent("platform_sdk_closePayUI");
			 else if(answer.status || attemptsLeft <= 1)
				 platform_sdk_iosCallback("purchase_result", {REFUSED});
			 else
				 the<Scheduler>().delayCall([=] { reportPayment(order, attemptsLeft - 1); }, PAUSE);
		 }});
}
