/*
 * Answers the game's store calls with a test alert and turns the player's choice into a purchase
 * result. The game sets the type and the id of an order in separate calls, which are collected in
 * nextOrder until the call that opens the alert adds the amount. Paying sends the order to the
 * configured address, and refusing reports the refusal at once.
 */
#include "harness/StoreBox.h"
#include "app/phone/PhoneCallbacks.h"
#include "config/GameCfg.h"
#include "core/Format.h"
#include "core/Scheduler.h"
#include "core/Texts.h"
#include "engine/Http.h"
#include "ui/AlertManager.h"

namespace {
constexpr const char *REFUSED = "1"; // as the purchase's result
}

bool StoreBox::hasStore() const
{
	return !the<GameCfg>().purchaseNotificationURL.empty();
}

NativeAnswer StoreBox::callStaticMethod(const NativeCall &call)
{
	const std::string method = call.method;
	// Runs only in the branches that need a number. A missing argument or one of another type
	// throws an exception.
	const auto getNumber = [&] { return std::get<int>(call.arguments.at(0).second); };
	if(method == "set_recharge_type") {
		nextOrder.type = getNumber();
	} else if(method == "set_new_order_id") {
		nextOrder.id = std::get<std::string>(call.arguments.at(0).second);
	} else if(method == "sdk_enterRechargeCenter") {
		nextOrder.amount = call.arguments.empty() ? 0 : getNumber();
		showPaymentAlert(nextOrder);
	} else {
		return {};
	}
	return {true};
}

// If the player closes the alert, the game gets no answer.
void StoreBox::showPaymentAlert(const Order &order)
{
	constexpr int ATTEMPTS = 5;
	showAlert(AlertOKCancel{.content = fillPlaceholders("测试商店：支付%d元？", {order.amount}),
							.okContent = "支付",
							.cancelContent = "拒绝",
							.inFights = true,
							.okCallback = [order] { reportPayment(order, ATTEMPTS); },
							.cancelCallback = [] { platform_sdk_iosCallback("purchase_result", {REFUSED}); },
							.btnCloseVisible = true});
}

// Repeats the report until the operator answers. This is safe, since the operator recognises an order that was reported
// before.
void StoreBox::reportPayment(const Order &order, int attemptsLeft)
{
	constexpr int TIMEOUT_SECONDS = 10;
	constexpr double SECONDS_BETWEEN_ATTEMPTS = 2;
	const auto onAnswer = [=](const HttpAnswer &answer) {
		// Status 0 means that no answer came, and only this leads to another attempt. Any other
		// status except 200 is a final refusal. If all five attempts time out, the refusal follows
		// after about 5 * 10 + 4 * 2 = 58 seconds.
		const bool hasAnswered = answer.status != 0;
		if(answer.status == 200)
			handlePhoneEvent("platform_sdk_closePayUI");
		else if(hasAnswered || attemptsLeft <= 1)
			platform_sdk_iosCallback("purchase_result", {REFUSED});
		else
			the<Scheduler>().delayCall([=] { reportPayment(order, attemptsLeft - 1); }, SECONDS_BETWEEN_ATTEMPTS);
	};
	the<Http>().perform(
		{.url = the<GameCfg>().purchaseNotificationURL,
		 .post = fillPlaceholders("order=%s&amount=%d&type=%d", {encodeUrlValue(order.id), order.amount, order.type}),
		 .timeoutSeconds = TIMEOUT_SECONDS,
		 .complete = onAnswer});
}
