#pragma once
#include "gameserver/Player.h"
#include <map>

struct RunnerRecord {
	// Values of the current run. The client sends `key` with its requests; it is 0 while no run is active.
	int level = 0, key = 0, revivals = 0;
	std::map<int, int> bestScores; // by level
	double cooldownEnd = 0; // when the player may run again, on the wall clock
};

struct RunnerTokens {
	int left = 2, bought = 0; // today
};
