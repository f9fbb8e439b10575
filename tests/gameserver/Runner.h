#pragma once
#include "gameserver/Player.h"
#include <map>

// How somebody runs: player.its<RunnerRecord>().
struct RunnerRecord {
	int level = 0, key = 0, revivals = 0; // of the run that is on; no key for none
	std::map<int, int> best; // score, by level
	double rested = 0; // when he may run again
};

struct RunnerTokens {
	int left = 2, bought = 0; // today
};
