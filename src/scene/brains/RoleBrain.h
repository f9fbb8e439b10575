#pragma once
#include "engine/Geometry.h"
#include "scene/brains/DecidingBrain.h"
#include <memory>
#include <optional>

class Role;
class SkillMove;
struct SkillLevelRow;

// Controls the hero in automatic battle, and copies of other players.
class RoleBrain : public DecidingBrain {
public:
	explicit RoleBrain(Role &self);

	double mEscDistAfterAtk = 0; // distance of a step aside between attacks; 0 for none
	bool mAISelectRandomSkill = false; // choose any skill instead of the one with the highest priority
	void stop() override;
	void onSkillRequested() override { chosen = nullptr; } // the player may have used that skill himself

private:
	struct Choice {
		int slot;
		const SkillLevelRow *level;
	};
	void think() override;
	bool AIFindTarget();
	void AIGetSkillToAttack();
	std::optional<Choice> chooseSkill() const;
	bool canHit(const Obj &target) const; // with the chosen skill, from where the role stands
	void attack();
	bool isBeingApproachedBy(const Obj &target) const;
	void approach(const Obj &target);
	void stepAside(const Rect &area);
	void moveWithoutTarget();
	void wander(Rect area);
	void goTo(Vec2 to);

	Role &role;
	std::shared_ptr<SkillMove> chosen; // the skill for the next attack
	double mAISkillCD = 0; // cooldown of `chosen`
	int mAISkillSlot = 0; // slot of `chosen`
};
