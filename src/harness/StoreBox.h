#pragma once
#include "app/phone/NativeLayer.h"

// A simulated store for computers: an alert in which the player pays or refuses. Payments are reported to the
// operator's server, which gives the player the gold. Without the setting `purchaseNotificationURL` there is no store.
class StoreBox : public NativeLayer {
public:
	bool hasStore() const override;
	NativeAnswer callStaticMethod(const NativeCall &call) override;

private:
	struct Order {
		int type = 0; // a RechargeType
		std::string id;
		int amount = 0;
	};
	static void showPaymentAlert(const Order &order);
	static void reportPayment(const Order &order, int attemptsLeft);

	Order nextOrder;
};
