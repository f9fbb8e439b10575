/*
 * Runs a skill move on a fighter: each step advances the slide, the timed effects, the bullets and
 * the body's movement, in this order. The act ends only when the movement, the effects and the
 * scheduled bullets are all done.
 */
#include "battle/skill/SkillAct.h"
#include "battle/fighter/Obj.h"
#include "battle/skill/Bullet.h"
#include "battle/skill/SkillEffects.h"
#include "scene/Scene.h"
#include <utility>

SkillAct::SkillAct(std::shared_ptr<SkillMove> skillMove)
	: Act(ObjState::eSKILL, skillMove->movement), move(std::move(skillMove))
{
}

void SkillAct::start(Obj &obj)
{
	obj.setBoneAnimationSpeedScale(move->row.time > 0 ? move->row.time : 1);
	body.start(obj, movement);
}

bool SkillAct::step(Obj &obj, double dt)
{
	passed += dt;
	if(slide.destination) {
		const Vec2 from = obj.position();
		slide.step(obj, dt);
		obj.keepInArea(from);
	}
	move->effects.step(dt, [&](const SkillEffectRow &effect) { takeSkillTimePointEffect({obj, *move, effect}); });
	const bool hasPendingBullets = launchDueBullets(obj);
	const bool isAnimationOver = body.step(obj, dt);
	return isAnimationOver && move->effects.allDone() && !hasPendingBullets;
}

bool SkillAct::launchDueBullets(Obj &obj)
{
	bool hasPendingBullets = false;
	// The list is emptied first, because the loop puts waiting plans back into it, and adding to a
	// vector while looping over it would invalidate the loop.
	for(auto &plan : std::exchange(move->toLaunch, {})) {
		const bool isDue = plan->launchTime && *plan->launchTime <= passed;
		if(isDue) {
			if(Scene *scene = obj.scene()) {
				const auto bullet = std::make_shared<Bullet>(obj, move, plan);
				scene->objJoinScene(bullet);
				bullet->loadAnimate();
			}
			continue;
		}
		// A plan without a launch time stays in the list but doesn't keep the act going.
		if(plan->launchTime)
			hasPendingBullets = true;
		// Keep the bullet until its launch time. Bullets of the tapping game get a launch time later.
		move->toLaunch.push_back(plan);
	}
	return hasPendingBullets;
}

bool SkillAct::isInterruptedByHits() const
{
	// Hits can interrupt the move only during its first prepareTime seconds.
	return passed < move->row.prepareTime;
}
