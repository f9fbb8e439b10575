#pragma once
#include "config/Notations.h"
#include "core/TimeLeft.h"
#include "gameserver/GameServer.h"
#include <map>
#include <random>

// A player's mounts. Everyone begins with the untrained mount of the first rank.
struct Stable {
	int lastRidden = 0; // id of the mount
	std::vector<int> owned{42000803};
	std::map<int, TimeLeft> lent;
	int16_t rank = 1, trainLevel = 1, strengthenStep = 0;
	int trainExp = 0;
	std::mt19937 random{5}; // fixed seed: the same sequence for every player
};

std::vector<AttrValue> mountAttributes(Player &player);
void lendMount(Player &player, int mountId, double seconds);
void sendMountList(Player &player); // for tests that have changed the mounts
