#pragma once
#include <string>
#include <vector>

struct RechargeRow;
using RechargeState = struct SCMD13015;

// An offer of the store, and what the player has already bought of it.
struct StoreOffer {
	const RechargeRow *row;
	bool monthCard = false;
	int buy_flag = 0, remain_day = 0;

	bool givesDoubleGold() const;
	bool isRecommended() const;
	std::string getDescription() const;
};

std::vector<StoreOffer> listStoreOffers(const RechargeState &info); // month cards, then gold, the largest amount first
