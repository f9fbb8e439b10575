#pragma once
#include "scene/brains/Brain.h"
#include <memory>

class Monster;
class SkillMove;

// What all monsters share: the rhythm of their attacks, and what shortens it. Below a certain life a monster rages for
// a while. A boss that strikes nobody for ten seconds becomes hostile and attacks, wherever its target stands.
class MonsterBrain : public Brain {
public:
	explicit MonsterBrain(Monster &me);

	void step(double dt) override;
	void ended(const Act &act) override;
	void launched() override;
	void hitEnemy() override { hostility = 0; }
	bool isRampage() const { return rages; }
	double getHostility() const { return hostility; }

protected:
	bool beat(); // begins each thought; whether it may act at all
	bool strikesAnywhere() const; // its next attack doesn't ask whether the target is in reach
	int getRandomSkillId() const;

	Monster &me;
	bool canAtk = false; // an attack is due

private:
	bool attackDue();
	void checkRampageStatus();
	void enterRampage();
	void leaveRampage();

	const int phase; // of its rhythm, so that a wave doesn't strike as one
	int beats = 0;
	double hostility = 0;
	bool rages = false, standsUpAttacking = false;
	double rageEnd = 0; // on the game clock; the pause counts from here. 0 when it hasn't raged
};
