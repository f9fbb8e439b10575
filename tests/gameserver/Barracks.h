#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_45.h"
#include <map>
#include <random>

// Somebody's barracks: barracksOf(player). They go on by themselves, also while he is away.
struct Barracks {
	struct Guest {
		DATA_CAMP_VISITOR who;
		double invested = 0; // when, in a merchant; 0 for not yet
		int paid = 0; // payments that the player has taken since
	};
	struct Place {
		DATA_CAMP_FACILITY its;
		double done = 0; // when the work there is
		uint8_t color = 0; // of who works there, or did
	};

	int level = 1, exp = 0;
	std::map<int, Guest> guests;
	std::vector<Place> places;
	double nextGuests = 0, managerLeaves = 0;
	std::vector<DATA_CAMP_MANAGEMENT_INFO> managed; // not taken yet
	int lastEntry = 0;
	std::minstd_rand chance{7}; // the same luck for everybody
};

Barracks &barracksOf(Player &player);
void bringGuests(Player &player, int count, bool forGold = false); // whoever comes
void bringGuest(Player &player, VisitorType::Value type, int color = 0);
