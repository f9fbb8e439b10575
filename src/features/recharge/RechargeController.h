#pragma once
#include "core/Enums.h"
#include "net/messages/pt_13.h"

class DialogUI;

// A purchase, as it is passed to the store.
struct StorePurchase {
	RechargeType::Value type = RechargeType::eNormal;
	std::string order; // order id from the server
	int amount = 0; // price in yuan
	std::string productId;
};

// Sells gold for money. The player pays in the store, outside the game. Only the server credits the purchase.
class RechargeController {
public:
	void start();

	void requestRechargeInfo();
	const RechargeState &getRechargeInfo() const { return info; }

	// Asks a player who lacks gold whether to open the recharge screen. `questionText` replaces the usual question.
	void showRechargeAlert(std::string questionText = {});
	// Closes the screen that sells the item, then passes the purchase to the store.
	void startPurchase(const StorePurchase &purchase, DialogUI &screen);

private:
	RechargeState info;
};
