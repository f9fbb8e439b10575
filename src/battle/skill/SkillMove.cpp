#include "battle/skill/SkillMove.h"
#include "engine/Runtime.h"

using enum SkillEffectType::Value;

namespace {
bool isAttack(const SkillEffectRow &effect)
{
	return effect.actType == aWGAttack || effect.actType == aNGAttack;
}

bool drops(const BulletPlan &plan)
{
	return plan.type == BulletType::DropBullet || plan.type == BulletType::DropTargetBullet;
}

constexpr SkillEffectType::Value SHOWN[] = {aTargetEffect, aSelfEffect, aEnvirEffect, aSetHitSound, aSound};
constexpr SkillEffectType::Value BULLETS[] = {aBeginBulletEffect, aSetBulletSize, aSetBulletHSpeed, aSetBulletVSpeed,
											  aLaunchBullet};

bool shows(SkillMove::Demo demo, int effect)
{
	return demo == SkillMove::real || std::ranges::count(SHOWN, effect) ||
		   (demo == SkillMove::onScreen && std::ranges::count(BULLETS, effect));
}

void takeFirst(Rect &rect, const SkillEffectRow &effect)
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
	std::shared_ptr<BulletPlan> open;
	for(auto &effect : the<SkillCfg>().getEffects(row)) {
		if(!shows(demo, effect.actType))
			continue;
		if(open) {
			if(!addUnlessLaunchEffect(*open, effect)) {
				applyLaunchEffect(open, effect);
				open = nullptr;
			}
		} else if(effect.actType == aBeginBulletEffect) {
			open = std::make_shared<BulletPlan>();
			open->length = effect.actValue1.number;
			open->type = BulletType::Value(effect.actValue2.number);
			open->launchTime = 0; // launches the bullet even if the table lacks a launch effect
			toLaunch.push_back(open);
		} else {
			effects.add(effect);
			takeFirst(atkRect, effect);
			if(effect.actType == aSpaceMove && int(effect.actValue2.number) == SkillSpaceMoveType::eOffsetToTarget)
				leapsToTarget = true;
		}
	}
}

// Adds an effect that describes a bullet to the bullet's plan. In the skill table, the last of these effects launches
// the bullet. It isn't added, and the function returns false.
bool SkillMove::addUnlessLaunchEffect(BulletPlan &plan, const SkillEffectRow &effect)
{
	const float one = effect.actValue1.number, two = effect.actValue2.number;
	switch(effect.actType) {
	case aLaunchBullet:
	case aStoreAsQTEBullet: return false;
	case aSetBulletSize: plan.box = {-one / 2, float(effect.actValue2.at(2)), one, two}; break;
	case aSetBulletOffset: plan.offset = {one, two}; break;
	case aSetBulletVSpeed: plan.speed.y = one, plan.accel.y = two; break;
	case aSetBulletHSpeed:
		plan.speed.x = std::abs(one), plan.accel.x = two;
		plan.fliesBack = one < 0;
		break;
	case aSetBulletFloatRange: plan.floats = {one, two}; break;
	default: plan.effects.push_back(&effect); takeFirst(plan.atkRect, effect);
	}
	return true;
}

void SkillMove::applyLaunchEffect(const std::shared_ptr<BulletPlan> &plan, const SkillEffectRow &launchEffect)
{
	const bool holds = launchEffect.actType == aStoreAsQTEBullet;
	plan->filters = launchEffect.targetFilters;
	plan->launchTime = holds ? std::nullopt : std::optional(launchEffect.time);
	plan->throwAction = holds ? launchEffect.actValue2.at(1) : launchEffect.actValue1.number;
	plan->explodeAction = holds ? launchEffect.actValue2.at(2) : launchEffect.actValue2.number;
	if(holds)
		heldBullets[launchEffect.actValue1.number].push_back(plan);
	bullets.push_back(plan);
	bulletsFlyBack = plan->fliesBack;
	const Rect &hit = drops(*plan) ? plan->atkRect : Rect{0, 0, plan->box.width, plan->box.height};
	bulletRect = {plan->offset.x + hit.x, plan->box.y + hit.y, float(plan->length) + hit.width, hit.height};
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
			plan->cancelled = plan->cancelled || plan->launchTime;
	if(const auto it = heldBullets.find(level); it != heldBullets.end())
		for(auto &plan : it->second)
			plan->launchTime = 0;
}
