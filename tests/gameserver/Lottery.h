#pragma once
#include "config/tables/DrawCfg.h"
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"
#include <random>

// A player's state in the lottery. Free draws come back after a cooldown.
struct Lottery {
	// When the next draw from each pool is free, on the wall clock.
	double nextFreeBreeze = 0, nextFreeGolden = 0, nextFreeSecond = 0;
	int points = 0; // one for each draw from the pools that cost gold
	std::map<int, int> drawsSinceWon; // draws since each golden prize was last won, by goods id
	std::optional<int> reportedFreeDraws; // number of free draws that the client was last told
	std::mt19937 random{17}; // fixed seed: the same sequence for every player
};

LotteryState makeLotteryInfo(Player &player);
int availableFreeBreezeDraws(Player &player);
int availableFreeGoldenDraws(Player &player);
