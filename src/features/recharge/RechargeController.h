#pragma once
#include "core/Enums.h"
#include "net/messages/pt_13.h"

class DialogUI;

// What the store is told of a purchase.
struct StorePurchase {
	RechargeType::Value type = RechargeType::eNormal;
	std::string order; // the server's
	int amount = 0; // in money
	std::string productId;
};

// Buying gold with money. The store sells it outside the game; what was paid comes back from the server alone.
class RechargeController {
public:
	void start();

	void requestRechargeInfo();
	const SCMD13015 &getRechargeInfo() const { return info; }

	// Offers the way to the recharge screen to who lacks gold.
	void showRechargeAlert(std::string question = {}); // the usual one
	// Hands it to the store, once the screen that sells it has closed.
	void handOver(const StorePurchase &what, DialogUI &from);

private:
	SCMD13015 info;
};
