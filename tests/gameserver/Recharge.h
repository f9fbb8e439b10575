#pragma once
#include "gameserver/GameServer.h"
#include <set>

// What a role has bought in the store.
struct Account {
	int gold = 0; // all gold bought so far; it determines the VIP level
	int orders = 0; // number of orders created for the player
	std::set<std::string> paid; // the orders that were paid
	std::map<int, int> bought; // number of purchases by amount
	std::map<int, double> cards; // end times of the month cards, by amount
	int letters = 0; // the day of the latest mail with a month card's daily gold
};

std::string newOrder(Player &player); // creates the order number for the next purchase

// Called when the store reports a payment. The store may report the same one again; it only counts once. Returns false
// if the order is unknown.
bool creditOrder(GameServer &server, const std::string &order, int amount, bool monthCard);
