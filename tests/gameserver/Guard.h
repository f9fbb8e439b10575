#pragma once
#include "net/messages/Records.h"
#include <map>

struct LampGuardProgress {
	struct Level {
		int bestWave = 0; // the highest wave that was beaten
		double cooldownEnd = 0; // on the wall clock
	};
	std::map<int, Level> levels;
	int currentLevel = 0, lastBeatenWave = 0; // of the latest run; currentLevel is 0 before the first run
	std::vector<DATA_REWARD_ITEM> rewards;
};
