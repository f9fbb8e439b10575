#pragma once
#include "battle/skill/BulletPlan.h"
#include "battle/skill/TimedEffects.h"

// One performance of a skill's move. Each performance has an object of its own, so nothing has to be reset, and a
// bullet in flight keeps the object it came from. The AI creates one to see how far the move would reach before
// launching it.
class SkillMove {
public:
	// Demonstrations only show the move. `onScreen` includes its bullets; `atCreation`, for the screen where players
	// create a character, doesn't.
	enum Demo { real, onScreen, atCreation };
	explicit SkillMove(const SkillMoveLevelRow &row, Demo demo = real);

	const SkillMoveLevelRow &row;
	const Demo demo;
	const std::string movement;

	// What the move can reach
	Rect atkRect, bulletRect; // relative to the fighter, x forward; empty if the move has none
	bool bulletsFlyBack = false; // bulletRect lies behind the fighter
	bool needsNoTarget() const { return atkRect == Rect{} && bullets.empty(); } // for heals and summons, for example
	bool leapsToTarget = false; // the fighter leaps to `aiTarget`
	ObjId aiTarget;

	// What is still to be done. SkillAct steps the effects and launches the bullets.
	TimedEffects effects;
	std::vector<std::shared_ptr<BulletPlan>> toLaunch; // in the order of the table

	// Bullets, also those that are already flying
	std::vector<std::shared_ptr<BulletPlan>> bullets; // all that have a launch effect
	// Bullets that the tapping game holds back until it reaches the level in the key.
	std::map<int, std::vector<std::shared_ptr<BulletPlan>>> heldBullets;
	void cancelBullets();
	void changeQTESkillLevel(int level); // called when the tapping game reaches a level
	bool levelsCancelBullets = false; // each new level cancels bullets that fly or wait for their launch time

	// Set when the move begins, or by its effects
	bool hitsItself = false;
	// Started by a message. The skill's next step will be started by another message, not by itself.
	bool isStartedByMessage = false;

private:
	void addOwnEffect(const SkillEffectRow &effect);
	void finishBullet(const std::shared_ptr<BulletPlan> &plan, const SkillEffectRow &launch);
};
