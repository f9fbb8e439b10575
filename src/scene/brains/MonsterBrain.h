#pragma once
#include "scene/brains/Brain.h"
#include <memory>

class Monster;
class SkillMove;

// The common part of all monsters' AI: when to attack. A monster with little life left goes into a rage for a while and
// attacks more often. A boss that hasn't hit anybody for ten seconds becomes hostile and attacks, wherever the target
// is.
class MonsterBrain : public Brain {
public:
	explicit MonsterBrain(Monster &me);

	void step(double dt) override;
	void onActEnded(const Act &act) override;
	void onSkillRequested() override;
	void onEnemyHit() override { hostility = 0; }
	bool isInRampage() const { return isRaging; }
	double getHostility() const { return hostility; }

protected:
	// Call at the start of each `think`. Updates `canAtk`. Returns false if the monster can't act now.
	bool prepareToAct();
	bool mayAttackOutOfReach() const;
	int getRandomSkillId() const;
	void walkAnywhere(Vec2 destination); // the edges of areas don't stop the monster on this walk

	Monster &me;
	bool canAtk = false; // the monster should attack as soon as it can

private:
	bool isAttackDue();
	void checkRampageStatus();
	void enterRampage();
	void leaveRampage();

	const int phase; // random offset, so that the monsters of a wave don't all attack at once
	int thoughtCount = 0;
	double hostility = 0;
	bool isRaging = false, attacksAfterStandingUp = false;
	// The time on the game clock at which the current or last rage ends. The cooldown for the next rage starts then.
	// Empty before the first rage, and after a rage during which the monster has recovered.
	std::optional<double> rageEnd;
};
