#pragma once
#include "core/TimeLeft.h"
#include "gameserver/GameServer.h"
#include <map>
#include <optional>
#include <random>

// What a role wears for show and gains by it. Things are kept for ever unless they have an end.
using Lent = std::optional<TimeLeft>;
inline bool isOver(const Lent &lent)
{
	return lent && lent->seconds() <= 0;
}

struct Wings {
	std::map<int, Lent> own;
	int onTrial = 0; // the one that is tried out
	uint8_t tried = 1;
};
bool giveWing(Player &player, int wing); // longer each time; false when it is his for ever
void endWingTrial(Player &player);

struct Titles {
	std::map<int, Lent> own;
	std::map<int, bool> seen; // those that he has worn
};
enum TitleFor { BEST_OF_ARENA = 3, SEVEN_DAYS = 5, TEN_CLEARS_TOGETHER = 8, BEST_OF_CUP = 9, HUNDRED_LAMPS = 10 };
void giveTitle(Player &player, int title);

struct Glow {
	int star = 0; // level * 10 + stars
	std::mt19937 chance{13}; // the same luck for everybody
};
