#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"
#include <random>

// A player's attack formations by their ids.
struct Formations {
	Formations();
	std::map<int, DATA_FORM_INFO> byId;
	std::mt19937 random{11}; // fixed seed: the same sequence for every player
	bool hasFirstStrategy = false; // whether the player got the strategy points for the first steps
};

void openFormations(Player &player, int oldLevel); // after a level-up; has an effect if it opens the formations
