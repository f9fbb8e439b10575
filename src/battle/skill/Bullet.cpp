#include "battle/skill/Bullet.h"
#include "battle/fighter/Act.h"
#include "battle/skill/SkillEffects.h"
#include "config/tables/ResCfg.h"
#include "core/Random.h"
#include "scene/Scene.h"
#include <utility>

namespace {
constexpr double BURST = 0.1; // minimum duration of the burst in seconds

int lightOf(const Obj &from)
{
	return std::max(0, from.mRes.mAttackLightID);
}

class Flight : public Act {
public:
	explicit Flight(const BulletPlan &plan)
		: Act(ObjState::eBullet_Run, "throw" + std::to_string(plan.throwAction)), speed(plan.speed)
	{
	}

	void start(Obj &obj) override
	{
		from = obj.position();
		Act::start(obj);
	}

	bool step(Obj &obj, double dt) override
	{
		auto &bullet = static_cast<Bullet &>(obj);
		const BulletPlan &plan = bullet.bulletPlan();
		const bool shown = obj.checkAnimation(movement); // a bullet without this animation ends at once
		obj.setAnimationVisible(shown);
		const float ahead = obj.isFaceLeft() ? -1 : 1;
		if(plan.type == BulletType::DropBullet || plan.type == BulletType::DropTargetBullet) {
			if(plan.length > 0)
				obj.setX(obj.position().x + ahead * the<GameRandom>().fromOneTo(plan.length));
			bullet.startEffectsOn(nullptr);
			return true;
		}
		speed = speed + plan.accel * dt;
		const bool spent = obj.position().distance(from) >= plan.length;
		if(!spent)
			obj.setPosition(obj.position() + Vec2{ahead * speed.x, speed.y} * dt);
		obj.setAnimationRotation(-std::atan2(speed.y, std::abs(speed.x)) * 180 / M_PI);
		const auto targets = bullet.findTouchedTargets();
		for(Obj *target : targets)
			bullet.startEffectsOn(target);
		return spent || (!shown && obj.mRes.mId) || (!targets.empty() && plan.type != BulletType::PenetrateBullet);
	}

private:
	Vec2 from, speed;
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
		body.start(obj, movement);
	}
	bool step(Obj &obj, double dt) override
	{
		passed += dt;
		return body.step(obj, dt) && passed >= BURST;
	}

private:
	Playback body;
	double passed = 0;
};
}

Bullet::Bullet(const Obj &from, std::shared_ptr<SkillMove> itsMove, std::shared_ptr<BulletPlan> itsPlan)
	: Obj(lightOf(from), ObjType::eFlyEffect), plan(std::move(itsPlan))
{
	skillMove = std::move(itsMove);
	hits.sound = from.hits.sound;
	floatFilter = plan->floats;
	attr.cloneBA(from.attr); // without life, so nobody can hit a bullet
	side.camp = from.side.camp;
	side.enemyType = from.side.enemyType;
	side.ownerType = from.getType();
	side.owner = from.getInstID();
	side.caller = from.side.caller;
	if(from.getType() != ObjType::eMonster)
		subArea = from.subArea;
	const bool left = from.isFaceLeft() != plan->fliesBack;
	setOrient(left ? ObjOrientation::eLeft : ObjOrientation::eRight);
	setPosition(from.position() + Vec2{left ? -plan->offset.x : plan->offset.x, 0});
	setCurrentFloatingHeight(plan->offset.y);
	forceAct(std::make_shared<Flight>(*plan));
}

std::vector<Obj *> Bullet::findTouchedTargets() const
{
	Rect box = plan->box;
	box.x += position().x;
	box.y += position().y;
	TargetFilters filters = plan->filters;
	filters.add('F');
	filters.add('G');
	return scene() ? scene()->getAttackObjsByArea(*this, box, filters) : std::vector<Obj *>{};
}

void Bullet::startEffectsOn(Obj *target)
{
	if(target && !struckTargets.insert(target->getInstID()).second)
		return;
	auto &runner = runners.emplace_back();
	runner.target = target ? target->getInstID() : ObjId();
	for(const SkillEffectRow *effect : plan->effects)
		runner.effects.add(*effect);
}

void Bullet::stepEffects(double dt)
{
	for(auto &runner : runners)
		runner.effects.step(dt, [&](const SkillEffectRow &effect) {
			Obj *struck = scene() ? scene()->findObj(runner.target) : nullptr; // null if the target has left
			takeSkillTimePointEffect({*this, *skillMove, effect, struck});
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
	const bool flew = getState() == ObjState::eBullet_Run;
	Obj::step(dt);
	if(flew && !currentAct())
		forceAct(std::make_shared<Burst>(*plan));
	if(!currentAct() && runners.empty())
		removeSelf();
}
