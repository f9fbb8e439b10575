#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_45.h"
#include <map>
#include <random>

// A player's barracks: barracksOf(player). Guests come and work also while the player is offline.
struct Barracks {
	struct Guest {
		DATA_CAMP_VISITOR who;
		double invested = 0; // when the player invested in this merchant; 0 for not yet
		int paid = 0; // number of payments that the player has taken since then
	};
	struct Place {
		DATA_CAMP_FACILITY its;
		double done = 0; // when the current work is finished, on the wall clock
		uint8_t color = 0; // of the guest who works here, or was the last to do so
	};

	int level = 1, exp = 0;
	std::map<int, Guest> guests;
	std::vector<Place> places;
	double nextGuests = 0, managerLeaves = 0;
	std::vector<DATA_CAMP_MANAGEMENT_INFO> managed; // what the manager has earned, until the player takes it
	int lastEntry = 0;
	std::minstd_rand chance{7}; // fixed seed: the same sequence for every player
};

Barracks &barracksOf(Player &player);
// Adds guests of random types and colors, as long as there is room.
void bringGuests(Player &player, int count, bool forGold = false);
void bringGuest(Player &player, VisitorType::Value type, int color = 0);
