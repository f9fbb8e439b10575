#include "battle/skill/SkillMove.h"
#include "engine/Runtime.h"

using enum SkillEffectType::Value;

namespace {
bool isAttack(const SkillEffectRow &effect)
{
	return effect.actType == aWGAttack || effect.actType == aNGAttack;
}

bool isIncluded(SkillMove::Demo demo, int effectType)
{
	if(demo == SkillMove::real)
		return true;
	switch(effectType) {
	case aTargetEffect:
	case aSelfEffect:
	case aEnvirEffect:
	case aSetHitSound:
	case aSound: return true;
	case aBeginBulletEffect:
	case aSetBulletSize:
	case aSetBulletHSpeed:
	case aSetBulletVSpeed:
	case aLaunchBullet: return demo == SkillMove::onScreen;
	default: return false;
	}
}

// Stores the area of the first attack.
void setAttackRectIfEmpty(Rect &rect, const SkillEffectRow &effect)
{
	if(isAttack(effect) && rect == Rect{})
		rect = effectRangeToRect(effect);
}
}

Rect effectRangeToRect(const SkillEffectRow &effect)
{
	return {float(effect.rangeLeft), float(effect.rangeBottom), float(effect.rangeRight - effect.rangeLeft),
			float(effect.rangeTop - effect.rangeBottom)};
}

SkillMove::SkillMove(const SkillMoveLevelRow &row, Demo demo)
	: row(row), demo(demo), movement("hit" + std::to_string(row.animationId))
{
	std::shared_ptr<BulletPlan> currentBullet; // null between the effects that describe a bullet
	for(auto &effect : the<SkillCfg>().getEffects(row)) {
		if(!isIncluded(demo, effect.actType))
			continue;

		if(currentBullet) {
			if(!addUnlessLaunchEffect(*currentBullet, effect)) {
				applyLaunchEffect(currentBullet, effect);
				currentBullet = nullptr;
			}
		} else if(effect.actType == aBeginBulletEffect) {
			currentBullet = std::make_shared<BulletPlan>();
			currentBullet->length = effect.actValue1.number;
			currentBullet->type = BulletType::Value(effect.actValue2.number);
			currentBullet->launchTime = 0; // launches the bullet even if the table lacks a launch effect
			toLaunch.push_back(currentBullet);
		} else {
			effects.add(effect);
			setAttackRectIfEmpty(atkRect, effect);
			if(effect.actType == aSpaceMove && int(effect.actValue2.number) == SkillSpaceMoveType::eOffsetToTarget)
				leapsToTarget = true;
		}
	}
}

// Adds an effect that describes a bullet to the bullet's plan. In the skill table, the last of these effects launches
// the bullet. It isn't added, and the function returns false.
bool SkillMove::addUnlessLaunchEffect(BulletPlan &plan, const SkillEffectRow &effect)
{
	const float value1 = effect.actValue1.number, value2 = effect.actValue2.number;
	switch(effect.actType) {
	case aLaunchBullet:
	case aStoreAsQTEBullet: return false;
	case aSetBulletSize: {
		const float width = value1, height = value2, bottom = effect.actValue2.at(2);
		plan.box = {-width / 2, bottom, width, height};
		return true;
	}
	case aSetBulletOffset: plan.offset = {value1, value2}; return true;
	case aSetBulletVSpeed:
		plan.speed.y = value1;
		plan.accel.y = value2;
		return true;
	case aSetBulletHSpeed:
		plan.speed.x = std::abs(value1);
		plan.accel.x = value2;
		plan.fliesBack = value1 < 0;
		return true;
	case aSetBulletFloatRange: plan.floats = {value1, value2}; return true;
	default:
		plan.effects.push_back(&effect);
		setAttackRectIfEmpty(plan.atkRect, effect);
		return true;
	}
}

void SkillMove::applyLaunchEffect(const std::shared_ptr<BulletPlan> &plan, const SkillEffectRow &launchEffect)
{
	plan->filters = launchEffect.targetFilters;
	const bool isHeldBack = launchEffect.actType == aStoreAsQTEBullet;
	if(isHeldBack) {
		plan->launchTime.reset();
		plan->throwAction = launchEffect.actValue2.at(1);
		plan->explodeAction = launchEffect.actValue2.at(2);
		const int level = launchEffect.actValue1.number;
		heldBullets[level].push_back(plan);
	} else {
		plan->launchTime = launchEffect.time;
		plan->throwAction = launchEffect.actValue1.number;
		plan->explodeAction = launchEffect.actValue2.number;
	}
	bullets.push_back(plan);

	bulletsFlyBack = plan->fliesBack;
	const Rect hitRect = plan->isDropped() ? plan->atkRect : Rect{0, 0, plan->box.width, plan->box.height};
	bulletRect = {plan->offset.x + hitRect.x, plan->box.y + hitRect.y, float(plan->length) + hitRect.width,
				  hitRect.height};
}

void SkillMove::cancelBullets()
{
	for(auto &plan : bullets)
		plan->cancelled = true;
}

void SkillMove::changeQTESkillLevel(int level)
{
	if(levelsCancelBullets)
		for(auto &plan : bullets)
			if(plan->launchTime)
				plan->cancelled = true;

	const auto held = heldBullets.find(level);
	if(held != heldBullets.end())
		for(auto &plan : held->second)
			plan->launchTime = 0;
}
