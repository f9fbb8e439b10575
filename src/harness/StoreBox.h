#pragma once
#include "app/phone/NativeLayer.h"

// The store of a computer: a box that pays, refuses or stays silent. What is paid it tells the operator, who has it
// credited. Without an operator to tell there is no such store.
class StoreBox : public NativeLayer {
public:
	bool sells() const override;
	NativeAnswer callStaticMethod(const NativeCall &call) override;

private:
	struct Order {
		int type = 0; // RechargeType
		std::string id;
		int amount = 0;
	};
	static void offer(const Order &order);
	static void pay(const Order &order, int trials);

	Order next;
};
