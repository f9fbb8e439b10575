#pragma once
#include "net/messages/Records.h"
#include <map>

// How far somebody has guarded the lamp: player.its<Vigils>().
struct Vigils {
	struct Level {
		int best = 0; // wave
		double rested = 0; // on the wall clock
	};
	std::map<int, Level> levels;
	int now = 0, wave = 0; // the level that he fights in, 0 for none, and the last wave that he has beaten
	std::vector<DATA_REWARD_ITEM> gains;
};
