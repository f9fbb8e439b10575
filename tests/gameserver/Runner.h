#pragma once
#include "gameserver/Player.h"
#include <map>

// A player's record in the runner game.
struct RunnerRecord {
	int level = 0, key = 0, revivals = 0; // of the current run; `key` is 0 while no run is active
	std::map<int, int> bestScores; // by level
	double cooldownEnd = 0; // when the player may run again, on the wall clock
};

struct RunnerTokens {
	int left = 2, bought = 0; // today
};
