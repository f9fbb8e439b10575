#pragma once
#include <string>

// Buying gold with money.
class RechargeController {
public:
	// Offers the way to the recharge screen to who lacks gold.
	void showRechargeAlert(std::string question = {}); // the usual one
};
