#pragma once
#include "engine/Geometry.h"
#include "scene/brains/DecidingBrain.h"
#include <memory>
#include <optional>

class Role;
class SkillMove;
struct SkillLevelRow;

// Fights for the hero in automatic battle, and for copies of other players.
class RoleBrain : public DecidingBrain {
public:
	explicit RoleBrain(Role &self);

	double mEscDistAfterAtk = 0; // so far it steps aside between its attacks; 0: not at all
	bool mAISelectRandomSkill = false; // any of its skills, in place of the most important one
	void stop() override;
	void launched() override { chosen = nullptr; } // the player's hand may have used just that

private:
	struct Choice {
		int slot;
		const SkillLevelRow *level;
	};
	void think() override;
	bool AIFindTarget();
	void AIGetSkillToAttack();
	std::optional<Choice> chooseSkill() const;
	void attack();
	bool runsAlongWith(const Obj &target) const;
	void approach(const Obj &target);
	void stepAside(const Rect &area);
	void roam();
	void wander(Rect area);
	void goTo(Vec2 to);

	Role &role;
	std::shared_ptr<SkillMove> chosen; // for the next attack
	double mAISkillCD = 0;
	int mAISkillSlot = 0;
};
