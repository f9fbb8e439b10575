#pragma once
#include "features/mall/Offer.h"

// What the shops differ in.
struct Shop {
	int type; // MallType
	int currencies[2]; // shown above its goods, from the left; the first may be 0 for none
	std::vector<Offer> (*offers)();
	// The event is that of a shop for its points.
	struct Event {
		int act_suite_id = 0, act_ins_id = 0;
	};
	void (*buy)(const Offer &offer, int units, Event event);
};
const Shop *findShop(int type); // null for none, which is logged

int64_t moneyFor(int currency); // what the player has of a CurrencyType, also of points that only a shop takes
bool hasMoney(int currency, int64_t cost); // if not, he has been told where to get it
