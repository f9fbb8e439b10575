#pragma once
#include "engine/Stage.h"
#include "harness/Simulator.h"

// Simulates duels between two builds. The hero is the attacker.
class ArenaSimulator : public Simulator {
public:
	std::shared_ptr<Stage> start(); // returns null, since the game opens its own stage

private:
	void run_one_case();
	void startDuel();
	void onRoleDied(const Role &deadRole);
	std::string title() const override;

	int caseIndex = 1; // id of the current test case, which has several rounds
	Subscription deaths;
};
