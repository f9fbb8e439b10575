#pragma once
#include "net/messages/Records.h"

struct TowerClimb {
	int floor = 1, highest = 0; // the next floor to clear; the highest one ever cleared
	bool inFight = false;
	std::vector<DATA_REWARD_ITEM> sweepRewards; // rewards of a sweep that weren't claimed yet
	double floorSweptAt = 0; // when the sweep finishes its current floor; 0 without a sweep
};
