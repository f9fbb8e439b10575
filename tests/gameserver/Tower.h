#pragma once
#include "net/messages/Records.h"

// How far somebody has come in the tower: player.its<TowerClimb>().
struct TowerClimb {
	int floor = 1, highest = 0; // to take next; ever taken
	bool fights = false;
	std::vector<DATA_REWARD_ITEM> basket; // what a sweep has brought
	double sweptAt = 0; // when the floor that is being swept is done; 0 while nobody sweeps
};
