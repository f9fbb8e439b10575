#pragma once
#include "net/messages/pt_12.h"

// How far somebody has come in the tower: player.its<TowerClimb>().
struct TowerClimb {
	int floor = 1, highest = 0; // to take next; ever taken
	bool fights = false;
	std::vector<DATA_REWARD_ITEM> basket; // what a sweep has brought
};
