#pragma once
#include "core/Event.h"
#include "engine/Stage.h"
#include "engine/Timers.h"
#include "harness/BattleRun.h"

// Plays barriers automatically and records the result of each.
class Sanity : public BattleRun {
public:
	std::shared_ptr<Stage> start(); // returns null, since the game opens its own stage

private:
	void start_one_round();
	void run_one_case();
	void handleCaseResult(bool passed);
	void logRemainingFighters() const;

	int caseIndex = 1, roundCounter = 1;
	// Times of the first and the last hit on the boss, by the game clock.
	std::optional<std::pair<double, double>> bossFight;
	Subscription scenes, hits, newMonsters;
	Timer timeLimit;
};
