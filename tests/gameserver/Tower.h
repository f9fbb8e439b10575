#pragma once
#include "net/messages/Records.h"

struct TowerClimb {
	int floor = 1, highest = 0; // the next floor to clear; the highest one ever cleared
	bool inFight = false; // set until the player wins; the client doesn't report a lost fight
	std::vector<DATA_REWARD_ITEM> sweepRewards; // rewards of a sweep that weren't claimed yet
	double floorSweepEnds = 0; // when the sweep finishes its current floor; 0 without a sweep

	bool isSweeping() const { return floorSweepEnds > 0; }
};
