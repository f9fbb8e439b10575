#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_45.h"
#include <map>
#include <random>

// A player's barracks: barracksOf(player). Guests come and work also while the player is offline.
struct Barracks {
	struct Guest {
		DATA_CAMP_VISITOR visitor;
		double investedAt = 0; // when the player invested in this merchant; 0 for not yet
		int paymentsTaken = 0; // number of payments that the player has taken since then
	};
	struct Place {
		DATA_CAMP_FACILITY facility;
		double workEnd = 0; // when the current work is finished, on the wall clock
		uint8_t workerColor = 0; // color of the guest who works here or, if the place is free, of the last one
	};

	int level = 1, exp = 0;
	std::map<int, Guest> guests;
	std::vector<Place> places;
	double nextGuestsAt = 0, managerLeavesAt = 0;
	std::vector<DATA_CAMP_MANAGEMENT_INFO> managerEarnings; // what the manager has earned, until the player takes it
	int lastEarningId = 0;
	std::minstd_rand random{7}; // fixed seed: the same sequence for every player
};

Barracks &barracksOf(Player &player);
// Adds guests of random types and colors, as long as there is room.
void addRandomGuests(Player &player, int count, bool paidWithGold = false);
void addGuest(Player &player, VisitorType::Value type, int color = 0);
