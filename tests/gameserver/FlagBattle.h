#pragma once
#include "gameserver/Battle.h"
#include <array>

// The battle for two flags, three against three.
constexpr size_t FLAG_TEAM_SIZE = 3;
constexpr int FLAG_DEPOSIT = 10; // gold that each player pays for a golden match; the winners get it doubled
using FlagSide = std::vector<Player *>;
using FlagSides = std::array<FlagSide, 2>; // red, blue

struct FlagMatch {
	FlagSides sides;
	bool isGolden = false;
	std::set<ObjId> depositPayers = {}; // players without enough gold fight for nothing
};
void startFlagBattle(GameServer &server, const FlagMatch &match);

bool isFlagBattleOpen(); // players can't search at night
// Records the fight for the player's rank. `points` are added to those of the military position.
void recordFlagBattle(Player &player, bool hasWon, int points);
