#pragma once
#include "gameserver/GameServer.h"
#include <set>

// What a role has bought in the store.
struct Account {
	int boughtGold = 0; // all gold bought so far; it determines the VIP level
	int orderCount = 0; // number of orders so far; an order's id contains its number
	std::set<std::string> paidOrders;
	std::map<int, int> purchaseCounts; // by price in yuan
	std::map<int, int> cardDays; // on how many more days each month card pays, by price in yuan
	int lastCardMailDay = 0; // the day of the latest mail with a month card's daily gold
};

std::string createOrder(Player &player); // returns the id of a new order

// Called when the store reports a payment. The store may report the same one again; it only counts once. Returns false
// if the order is unknown.
bool creditOrder(GameServer &server, const std::string &order, int amount, bool isMonthCard);
