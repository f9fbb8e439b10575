#pragma once
#include "net/messages/Records.h"
#include <map>

// A player's progress in guarding the lamp.
struct Vigils {
	struct Level {
		int best = 0; // the highest wave that was beaten
		double rested = 0; // end of the cooldown, on the wall clock
	};
	std::map<int, Level> levels;
	int now = 0, wave = 0; // current level, 0 for none, and the last wave beaten in it
	std::vector<DATA_REWARD_ITEM> gains;
};
