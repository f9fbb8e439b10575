#include "battle/skill/SkillAct.h"
#include "battle/fighter/Obj.h"
#include "battle/skill/Bullet.h"
#include "battle/skill/SkillEffects.h"
#include "scene/Scene.h"
#include <utility>

SkillAct::SkillAct(std::shared_ptr<SkillMove> itsMove)
	: Act(ObjState::eSKILL, itsMove->movement), move(std::move(itsMove))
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
	const bool waits = launchDueBullets(obj);
	return body.step(obj, dt) && move->effects.allDone() && !waits;
}

bool SkillAct::launchDueBullets(Obj &obj)
{
	bool waits = false;
	for(auto &plan : std::exchange(move->toLaunch, {})) {
		if(plan->launchTime && *plan->launchTime <= passed) {
			if(Scene *scene = obj.scene()) {
				const auto bullet = std::make_shared<Bullet>(obj, move, plan);
				scene->objJoinScene(bullet);
				bullet->loadAnimate();
			}
			continue;
		}
		waits = waits || plan->launchTime;
		// Keep the bullet until its launch time. Bullets of the tapping game get a launch time later.
		move->toLaunch.push_back(plan);
	}
	return waits;
}

bool SkillAct::isInterruptedByHits() const
{
	return passed < move->row.prepareTime;
}
