#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_45.h"
#include <map>
#include <random>

// A player's barracks: barracksOf(player). Visitors come and work also while the player is offline.
struct Barracks {
	struct Visitor {
		DATA_CAMP_VISITOR info;
		double investedAt = 0; // when the player invested in this merchant; 0 for not yet
		int paymentsTaken = 0; // number of payments that the player has taken since then
	};
	struct Facility { // a field or a stable
		DATA_CAMP_FACILITY info;
		double workEnd = 0; // when the current work is finished, on the wall clock
		uint8_t workerColor = 0; // color of the visitor who works here or, if nobody does, of the last one
	};

	int level = 1, exp = 0;
	std::map<int, Visitor> visitors; // by id
	std::vector<Facility> facilities;
	double nextVisitorsAt = 0, managerLeavesAt = 0;
	std::vector<DATA_CAMP_MANAGEMENT_INFO> managerEarnings; // what the manager has earned, until the player takes it
	int lastEarningId = 0;
	// The number of visitors seen off on the day `countedDay`. It isn't part of the player's daily data, because what
	// the manager does during an absence is only handled at the next login.
	int countedDay = 0, seenOffOnDay = 0;
	std::minstd_rand random{7}; // fixed seed: the same sequence for every player
};

Barracks &barracksOf(Player &player);
// Adds visitors of random types and colors, as long as there is room.
void addRandomVisitors(Player &player, int count, bool paidWithGold = false);
void addVisitor(Player &player, VisitorType::Value type, int color = 0);
