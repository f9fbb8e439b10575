#pragma once
#include "engine/Stage.h"
#include "harness/Simulator.h"

// Duels between two builds, the attacker being the hero.
class ArenaSimulator : public Simulator {
public:
	std::shared_ptr<Stage> start(); // null: the game's own stage shows already

private:
	void run_one_case();
	void fight();
	void ended(const Role &dead);
	std::string title() const override;

	int caseIndex = 1; // roundCounter counts its duels
	Subscription deaths;
};
