#pragma once
#include "gameserver/Player.h"
#include <map>
#include <set>

struct TrialDungeonRow;

// What somebody has done in the trials: player.its<TrialRecord>().
struct TrialRecord {
	std::set<int> passed; // dungeons
	const TrialDungeonRow *fights = nullptr; // the one he was let into
	int key = 0; // of that fight, until its result is told
	std::map<int, double> rested; // when he may fight again, by trial
};

int trialsLeft(Player &player); // today, in all that are open
// A run that was a trial is over; nothing happens after any other.
void runWasTrial(Player &player, bool won);
