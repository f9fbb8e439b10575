#pragma once
#include "engine/Stage.h"
#include "harness/Simulator.h"
#include <map>

// How much harm each build does to a boss in a fixed time.
class WorldbossSimulator : public Simulator {
public:
	std::shared_ptr<Stage> start(); // null: the game's own stage shows already

private:
	void run_one_round();
	void fill_scene();
	void letFight();
	void handleOneRoundEnd();

	int repeat_times = 0, round_duration = 0;
	std::map<int64_t, double> hurt_result; // by player
	Subscription hits;
};
