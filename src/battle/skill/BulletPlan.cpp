/*
 * Builds a bullet's description from rows of the skill table. The first row gives type and flight
 * length, addEffect sets the bullet's properties or collects effects for its targets, and
 * setLaunch or holdBack adds the filters, the actions and the launch time.
 */
#include "battle/skill/BulletPlan.h"

using enum SkillEffectType::Value;

Rect effectRangeToRect(const SkillEffectRow &effect)
{
	return {float(effect.rangeLeft), float(effect.rangeBottom), float(effect.rangeRight - effect.rangeLeft),
			float(effect.rangeTop - effect.rangeBottom)};
}

void keepFirstAttackRect(Rect &rect, const SkillEffectRow &effect)
{
	const bool isAttack = effect.actType == aWGAttack || effect.actType == aNGAttack;
	// An empty rectangle means that no attack has been kept yet.
	if(isAttack && rect == Rect{})
		rect = effectRangeToRect(effect);
}

BulletPlan::BulletPlan(const SkillEffectRow &begin)
	: type(BulletType::Value(begin.actValue2.number)), length(begin.actValue1.number)
{
}

void BulletPlan::addEffect(const SkillEffectRow &effect)
{
	const float value1 = effect.actValue1.number, value2 = effect.actValue2.number;
	switch(effect.actType) {
	case aSetBulletSize: {
		const float width = value1, height = value2, bottom = effect.actValue2.at(2);
		// Centred on the bullet: a width of 80 reaches from -40 to 40, so the box needs no
		// mirroring.
		box = {-width / 2, bottom, width, height};
		break;
	}
	case aSetBulletOffset: offset = {value1, value2}; break;
	case aSetBulletVSpeed:
		speed.y = value1;
		accel.y = value2;
		break;
	case aSetBulletHSpeed:
		// The sign only selects the direction: -300 means 300 backwards. The acceleration keeps
		// its sign, and a positive one speeds up the flight either way.
		speed.x = std::abs(value1);
		accel.x = value2;
		fliesBack = value1 < 0;
		break;
	case aSetBulletFloatRange: floats = {value1, value2}; break;
	// Only the address is kept, so the row must outlive the plan.
	default: effects.push_back(&effect); keepFirstAttackRect(atkRect, effect);
	}
}

void BulletPlan::setLaunch(const SkillEffectRow &launch)
{
	filters = launch.targetFilters;
	launchTime = launch.time;
	throwAction = launch.actValue1.number;
	explodeAction = launch.actValue2.number;
}

void BulletPlan::holdBack(const SkillEffectRow &launch)
{
	filters = launch.targetFilters;
	launchTime.reset();
	throwAction = launch.actValue2.at(1);
	explodeAction = launch.actValue2.at(2);
}

// A dropped bullet hits with its attack, and others with their own box.
Rect BulletPlan::getReach() const
{
	const Rect hitRect = isDropped() ? atkRect : Rect{0, 0, box.width, box.height};
	// The flight length widens the area. A dropped bullet with length 300, no offset and an attack
	// from -50 to 50 reaches from -50 to 350.
	return {offset.x + hitRect.x, box.y + hitRect.y, float(length) + hitRect.width, hitRect.height};
}
