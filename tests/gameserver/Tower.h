#pragma once
#include "net/messages/Records.h"

// A player's progress in the tower.
struct TowerClimb {
	int floor = 1, highest = 0; // the next floor to clear; the highest one ever cleared
	bool fights = false;
	std::vector<DATA_REWARD_ITEM> basket; // rewards of a sweep that weren't claimed yet
	double sweptAt = 0; // when the sweep finishes its current floor; 0 without a sweep
};
