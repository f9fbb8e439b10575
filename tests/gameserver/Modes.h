#pragma once
#include <cstdint>
#include <map>

class Player;

// How often a role can still play each mode today, by FunctionIDS:
// player.today<ModeTimes>().left[FunctionIDS::Tower]--;
struct ModeTimes {
	ModeTimes();
	std::map<int, uint8_t> left;
};

int elitesLeft(Player &player); // entries left today, added up over all open elite barriers
