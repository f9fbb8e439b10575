#pragma once
#include "engine/Stage.h"
#include "harness/Simulator.h"
#include <map>

// Measures the damage that each build does to a boss in a fixed time.
class WorldbossSimulator : public Simulator {
public:
	std::shared_ptr<Stage> start(); // returns null, since the game opens its own stage

private:
	void run_one_round();
	void createFighters();
	void startFight();
	void handleOneRoundEnd();

	int repeat_times = 0, round_duration = 0;
	std::map<int64_t, double> hurt_result; // damage by player id
	Subscription hits;
};
