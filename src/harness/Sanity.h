#pragma once
#include "core/Event.h"
#include "engine/Stage.h"
#include "engine/Timers.h"
#include "harness/BattleRun.h"

// Plays barriers from beginning to end without anybody's help, and writes down how each went.
class Sanity : public BattleRun {
public:
	std::shared_ptr<Stage> start(); // null: the game's own stage shows already

private:
	void start_one_round();
	void run_one_case();
	void handleCaseResult(bool passed);
	void tellWhoIsLeft() const;

	int caseIndex = 1, roundCounter = 1;
	std::optional<std::pair<double, double>> bossFight; // its first and last wound, by the game's clock
	Subscription scenes, blows, arrivals;
	Timer patience;
};
