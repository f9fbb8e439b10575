#pragma once
#include <vector>

// How the hero fought in one area.
struct AreaRecord {
	int seconds = 0, maxCombo = 0, monsters = 0, hits = 0, hitsTaken = 0;
};

struct DungeonScore {
	int grade = 0; // a value of DungeonEvaluation
	int battleUsedTime = 0; // seconds
};

AreaRecord takeAreaRecord(); // of the area that has just been cleared; the HUD's counters start again at 0
DungeonScore calculateScore(const std::vector<AreaRecord> &areas, int barrier); // depends on the hero's current HP, too
