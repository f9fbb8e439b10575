#pragma once
#include "config/Notations.h"
#include "core/TimeLeft.h"
#include "gameserver/GameServer.h"
#include <map>
#include <random>

// A role's mounts. He begins with the one of the first rank, untrained.
struct Stable {
	int current = 0; // ridden last
	std::vector<int> own{42000803};
	std::map<int, TimeLeft> borrowed;
	int16_t rank = 1, trainLevel = 1, step = 0;
	int trainExp = 0;
	std::mt19937 chance{5}; // the same luck for everybody
};

std::vector<AttrValue> mountGives(Player &player);
void lendMount(Player &player, int mount, double seconds);
void tellMounts(Player &player); // all of them, after a test changed something
