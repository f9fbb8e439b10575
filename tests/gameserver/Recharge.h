#pragma once
#include "gameserver/GameServer.h"
#include <set>

// What a role has bought in the store.
struct Account {
	int gold = 0; // bought so far: it makes him a VIP
	int orders = 0; // that he was given
	std::set<std::string> paid; // of those
	std::map<int, int> bought; // how often, by amount
	std::map<int, double> cards; // until when, by amount
	int letters = 0; // of these cards came last on this day
};

std::string newOrder(Player &player); // for his next purchase

// The store tells that somebody has paid, maybe not for the first time. False when there is no such order.
bool creditOrder(GameServer &server, const std::string &order, int amount, bool monthCard);
