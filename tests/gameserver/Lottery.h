#pragma once
#include "config/tables/DrawCfg.h"
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"
#include <random>

// A role at the lottery. What is free comes back with time.
struct Lottery {
	double breezeFree = 0, goldenFree = 0, secondFree = 0; // on the wall clock
	int points = 0; // for draws with gold
	std::map<int, int> drawsWithout; // of each special prize
	std::optional<int> told; // how many are free, the last time that he heard it
	std::mt19937 chance{17}; // the same luck for everybody
};

SCMD13221 lotteryOf(Player &player);
int freeBreezes(Player &player); // that he could take now
int freeGoldens(Player &player);
