#pragma once
#include "engine/Stage.h"
#include "harness/Simulator.h"
#include <map>

class Monster;

// Generals against generals: the first three rows of their table on the hero's side, the others as monsters.
class G3v3Simulator : public Simulator {
public:
	std::shared_ptr<Stage> start(); // null: the game's own stage shows already

private:
	void run_one_round();
	void fill_scene();
	void letFight();
	void died(const Monster &general);
	void handleOneRoundEnd(int winner);

	int repeat_times = 1;
	std::map<int, ObjId> generals; // of this round, by row
	int alive[3] = {}; // by group: 1 and 2
	Subscription deaths;
};
