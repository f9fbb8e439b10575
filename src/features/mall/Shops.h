#pragma once
#include "features/mall/Offer.h"

// A shop: its currencies, its offers, and how to buy them.
struct Shop {
	int type; // MallType
	int currencies[2]; // their balances are shown above the goods, from the left; the first may be 0 for none
	std::vector<Offer> (*listOffers)();
	// The event whose points are the currency of the shop; zeros for shops without an event.
	struct Event {
		int act_suite_id = 0, act_ins_id = 0;
	};
	void (*buy)(const Offer &offer, int units, Event event);
};
const Shop *findShop(int type); // null if unknown, which is logged

int64_t getCurrencyBalance(int currency); // the player's balance, also for points that only one shop accepts
bool checkBalance(int currency, int64_t cost); // if the balance is too low, also tells the player
