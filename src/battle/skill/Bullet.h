#pragma once
#include "battle/fighter/Obj.h"
#include "battle/skill/SkillMove.h"
#include <set>

// A projectile that a skill shoots or drops. It flies, bursts on the targets it meets, and applies its effects to each.
class Bullet : public Obj {
public:
	Bullet(const Obj &shooter, std::shared_ptr<SkillMove> move, std::shared_ptr<BulletPlan> newPlan);

	void step(double dt) override;
	std::shared_ptr<const BulletPlan> bulletPlan() const { return plan; }
	std::vector<Obj *> findTouchedTargets() const;
	// Starts the bullet's effects on a target, unless the bullet has already hit this target. If `target` is null, the
	// effects reach everybody near the place where the bullet has fallen.
	void startEffectsOn(Obj *target);

private:
	struct Runner {
		ObjId target;
		TimedEffects effects;
	};
	void stepEffects(double dt);

	const std::shared_ptr<BulletPlan> plan;
	std::vector<Runner> runners;
	std::set<ObjId> struckTargets;
};
