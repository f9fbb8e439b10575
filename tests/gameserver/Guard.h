#pragma once
#include "net/messages/Records.h"
#include <map>

// A player's progress in guarding the lamp.
struct LampGuardProgress {
	struct Level {
		int bestWave = 0; // the highest wave that was beaten
		double cooldownEnd = 0; // on the wall clock
	};
	std::map<int, Level> levels;
	int currentLevel = 0, lastBeatenWave = 0; // current level, 0 for none, and the last wave beaten in it
	std::vector<DATA_REWARD_ITEM> rewards;
};
