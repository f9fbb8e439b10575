#pragma once
#include "core/TimeLeft.h"
#include "gameserver/GameServer.h"
#include <map>
#include <optional>
#include <random>

// The remaining time of a wing or title. Empty if the player keeps it for ever.
using ItemTimeLimit = std::optional<TimeLeft>;
inline bool hasExpired(const ItemTimeLimit &limit)
{
	return limit && limit->seconds() <= 0;
}

struct Wings {
	enum TrialState : uint8_t { TRIAL_OFFERED = 1, TRIAL_RUNNING = 2, TRIAL_ENDED = 3 };

	std::map<int, ItemTimeLimit> owned;
	int trialWing = 0; // the wing on trial, 0 for none
	uint8_t trialState = TRIAL_OFFERED;
};
bool giveWing(Player &player, int wingId); // extends the remaining time; false if the player has the wing for ever
void endWingTrial(Player &player);

struct Titles {
	std::map<int, ItemTimeLimit> owned;
	std::map<int, bool> wornBefore; // by title id
};
enum TitleFor { BEST_OF_ARENA = 3, SEVEN_DAYS = 5, TEN_CLEARS_TOGETHER = 8, BEST_OF_CUP = 9, HUNDRED_LAMPS = 10 };
void giveTitle(Player &player, int titleId);

struct Glow {
	int star = 0; // level * 10 + stars
	std::mt19937 random{13}; // fixed seed: the same sequence for every player
};
