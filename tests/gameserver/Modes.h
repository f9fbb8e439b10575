#pragma once
#include <cstdint>
#include <map>

class Player;

// How often a player can still play each mode today, by FunctionIDS.
struct ModeTimes {
	ModeTimes();
	std::map<int, uint8_t> remaining;
};

int remainingEliteEntries(Player &player); // entries left today, added up over all open elite barriers
