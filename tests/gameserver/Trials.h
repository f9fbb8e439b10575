#pragma once
#include "gameserver/Player.h"
#include <map>
#include <set>

struct TrialDungeonRow;

struct TrialRecord {
	std::set<int> passed; // ids of the dungeons
	const TrialDungeonRow *currentDungeon = nullptr; // the dungeon that was entered last, null after its result
	int key = 0; // the client sends it with the result of the current fight; 0 afterwards
	std::map<int, double> cooldownEnds; // when the player may fight again, by trial
};

int cooldownPrice(int seconds); // gold for ending the cooldown of a trial or of the runner game
int remainingTrialEntries(Player &player); // entries left today, added up over all open trials
// Called after each run of the runner game. If the run was a trial, it ends the trial.
void onRunnerGameEnded(Player &player, bool won);
