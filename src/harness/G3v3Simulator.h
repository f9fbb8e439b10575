#pragma once
#include "engine/Stage.h"
#include "harness/Simulator.h"
#include <map>

class Monster;

// Simulates fights between two groups of generals. The first three rows of the table fight on the hero's side, all
// further rows as monsters.
class G3v3Simulator : public Simulator {
public:
	std::shared_ptr<Stage> start(); // returns null, since the game opens its own stage

private:
	void run_one_round();
	void createFighters();
	void startFight();
	void onGeneralDied(const Monster &general);
	void handleOneRoundEnd(int winner);

	int repeat_times = 1;
	std::map<int, ObjId> generals; // generals of this round, by row of the table
	int alive[3] = {}; // number of living generals in the groups 1 and 2
	Subscription deaths;
};
