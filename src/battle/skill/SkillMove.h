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
	TimedEffects effects;
	std::vector<std::shared_ptr<BulletPlan>> bullets; // all bullets that have a launch effect
	// bullets that are still to be launched, in the order of the table
	std::vector<std::shared_ptr<BulletPlan>> toLaunch;
	// bullets that the tapping game holds back until it reaches the level in the key
	std::map<int, std::vector<std::shared_ptr<BulletPlan>>> heldBullets;
	Rect atkRect, bulletRect; // relative to the fighter, x forward; empty if the move has none
	bool bulletsFlyBack = false; // bulletRect lies behind the fighter
	bool hitsItself = false;
	// Started by a message. The skill's next step will be started by another message, not by itself.
	bool isStartedByMessage = false;
	bool leapsToTarget = false; // the fighter leaps to `aiTarget`
	ObjId aiTarget;

	// true for heals and summons, for example
	bool needsNoTarget() const { return atkRect == Rect{} && bullets.empty(); }

	void cancelBullets();
	void changeQTESkillLevel(int level); // called when the tapping game reaches a level
	bool levelsCancelBullets = false; // each new level cancels bullets that fly or wait for their launch time

private:
	void addOwnEffect(const SkillEffectRow &effect);
	void finishBullet(const std::shared_ptr<BulletPlan> &plan, const SkillEffectRow &launch);
};
