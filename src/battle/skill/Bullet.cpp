/*
 * Moves a projectile through two acts, Flight and then Burst, and runs its effects on what it has
 * hit. Flight looks for touched targets in every step and hands them to startEffectsOn, which
 * creates one runner per target. These runners belong to the bullet and not to the act, so they go
 * on during and after the burst. Bullet::step ties this together and removes the bullet when both
 * the acts and the runners are finished.
 */
#include "battle/skill/Bullet.h"
#include "battle/fighter/Act.h"
#include "battle/skill/SkillEffects.h"
#include "config/tables/ResCfg.h"
#include "core/Random.h"
#include "scene/Scene.h"
#include <utility>

namespace {
constexpr double MIN_BURST_SECONDS = 0.1;

int getBulletResource(const Obj &shooter)
{
	return std::max(0, shooter.mRes.mAttackLightID);
}

class Flight : public Act {
public:
	explicit Flight(const BulletPlan &plan)
		: Act(ObjState::eBullet_Run, "throw" + std::to_string(plan.throwAction)), speed(plan.speed)
	{
	}

	void start(Obj &obj) override
	{
		startPosition = obj.position();
		Act::start(obj);
	}

	bool step(Obj &obj, double dt) override
	{
		auto &bullet = static_cast<Bullet &>(obj);
		const BulletPlan &plan = *bullet.bulletPlan();
		const bool hasAnimation = obj.checkAnimation(movement);
		obj.setAnimationVisible(hasAnimation);

		const float forward = obj.isFaceLeft() ? -1 : 1;
		if(plan.isDropped()) { // lands at once, at a random distance
			if(plan.length > 0)
				obj.setX(obj.position().x + forward * the<GameRandom>().fromOneTo(plan.length));
			bullet.startEffectsOn(nullptr);
			return true;
		}

		speed = speed + plan.accel * dt;
		// Measured before this step's movement, so a bullet can overshoot. With a length of 300
		// and 70 per step, it stops at 350.
		const bool isAtEnd = obj.position().distance(startPosition) >= plan.length;
		if(!isAtEnd)
			obj.setPosition(obj.position() + Vec2{forward * speed.x, speed.y} * dt);
		// The absolute x keeps the angle between -90 and 90 degrees in both directions of flight.
		// A speed of (100, 100) gives -45.
		obj.setAnimationRotation(-std::atan2(speed.y, std::abs(speed.x)) * 180 / M_PI);

		const auto targets = bullet.findTouchedTargets();
		for(Obj *target : targets)
			bullet.startEffectsOn(target);

		// A bullet whose mId is 0 has no picture to lack and flies on unseen.
		const bool lacksAnimation = !hasAnimation && obj.mRes.mId; // such a bullet ends at once
		// Several targets touched in the same step are all hit, even by a bullet that doesn't
		// penetrate.
		const bool isStoppedByTarget = !targets.empty() && plan.type != BulletType::PenetrateBullet;
		return isAtEnd || lacksAnimation || isStoppedByTarget;
	}

private:
	Vec2 startPosition;
	Vec2 speed; // x points forward
};

class Burst : public Act {
public:
	explicit Burst(const BulletPlan &plan)
		: Act(ObjState::eBullet_Explode, "explode" + std::to_string(plan.explodeAction))
	{
	}

	void start(Obj &obj) override
	{
		obj.setAnimationVisible(obj.checkAnimation(movement));
		animation.start(obj, movement);
	}

	bool step(Obj &obj, double dt) override
	{
		elapsedSeconds += dt;
		// Without the minimum, a burst whose playback ends at once would be over in its first
		// step.
		return animation.step(obj, dt) && elapsedSeconds >= MIN_BURST_SECONDS;
	}

private:
	Playback animation;
	double elapsedSeconds = 0;
};
}

Bullet::Bullet(const Obj &shooter, std::shared_ptr<SkillMove> move, std::shared_ptr<BulletPlan> newPlan)
	: Obj(getBulletResource(shooter), ObjType::eFlyEffect), plan(std::move(newPlan))
{
	skillMove = std::move(move);
	hits.sound = shooter.hits.sound;
	floatFilter = plan->floats;
	attr.cloneBA(shooter.attr); // without life, so nobody can hit a bullet

	side.camp = shooter.side.camp;
	side.enemyType = shooter.side.enemyType;
	side.ownerType = shooter.getType();
	side.owner = shooter.getInstID();
	side.caller = shooter.side.caller;
	if(shooter.getType() != ObjType::eMonster)
		subArea = shooter.subArea;

	// A shooter who faces left and fires backwards gets a bullet that flies right.
	const bool fliesLeft = shooter.isFaceLeft() != plan->fliesBack;
	setOrient(fliesLeft ? ObjOrientation::eLeft : ObjOrientation::eRight);
	// The offset follows the direction of flight, so a bullet that flies back starts behind the
	// shooter. The offset's y becomes the floating height instead of changing the position.
	setPosition(shooter.position() + Vec2{fliesLeft ? -plan->offset.x : plan->offset.x, 0});
	setCurrentFloatingHeight(plan->offset.y);
	forceAct(std::make_shared<Flight>(*plan));
}

std::vector<Obj *> Bullet::findTouchedTargets() const
{
	if(!scene())
		return {};

	Rect box = plan->box;
	box.x += position().x;
	box.y += position().y;
	TargetFilters filters = plan->filters;
	filters.add(SkillTargetFilterType::afFloating);
	filters.add(SkillTargetFilterType::afSuperBody);
	return scene()->getAttackObjsByArea(*this, box, filters);
}

// A penetrating bullet touches the same target in many steps, and struckTargets makes the effects
// start only once. A null target skips this check.
void Bullet::startEffectsOn(Obj *target)
{
	if(target) {
		const bool isNewTarget = struckTargets.insert(target->getInstID()).second;
		if(!isNewTarget)
			return;
	}

	auto &runner = runners.emplace_back();
	runner.target = target ? target->getInstID() : ObjId();
	for(const SkillEffectRow *effect : plan->effects)
		runner.effects.add(*effect);
}

void Bullet::stepEffects(double dt)
{
	for(auto &runner : runners)
		runner.effects.step(dt, [&](const SkillEffectRow &effect) {
			// Looked up by ID each time, because the target may leave between two effects.
			Obj *target = scene() ? scene()->findObj(runner.target) : nullptr; // null if the target has left
			takeSkillTimePointEffect({*this, *skillMove, effect, target});
		});
	std::erase_if(runners, [](auto &runner) { return runner.effects.allDone(); });
}

void Bullet::step(double dt)
{
	stepEffects(dt);
	if(!scene()) // an effect of the bullet has ended the battle
		return;
	if(plan->cancelled) // before its launch or in flight
		return scene()->objLeaveScene(*this);

	// Read before Obj::step, which may end the flight. Only a finished flight leads to a burst, so
	// a finished burst doesn't start another.
	const bool wasFlying = getState() == ObjState::eBullet_Run;
	Obj::step(dt);
	if(wasFlying && !currentAct())
		forceAct(std::make_shared<Burst>(*plan));
	if(!currentAct() && runners.empty())
		removeSelf();
}
