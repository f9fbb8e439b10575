#include "battle/skill/SkillMove.h"
#include "engine/Runtime.h"

using enum SkillEffectType::Value;

namespace {
// A demonstration has no effects on fighters. On the screen of the skills, all bullets start at the hero, since its
// stage is too small for their offsets. The bullets that a tapping game holds back have no launch there: they become
// one bullet, which flies at once. In the table of skills, no other visible effects follow them.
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

bool isLaunch(const SkillEffectRow &effect)
{
	return effect.actType == aLaunchBullet || effect.actType == aStoreAsQTEBullet;
}
}

SkillMove::SkillMove(const SkillMoveLevelRow &row, Demo demo)
	: row(row), demo(demo), movement("hit" + std::to_string(row.animationId))
{
	std::shared_ptr<BulletPlan> currentBullet; // null between the effects that describe a bullet
	for(auto &effect : the<SkillCfg>().getEffects(row)) {
		if(!isIncluded(demo, effect.actType))
			continue;

		if(currentBullet && isLaunch(effect)) {
			finishBullet(currentBullet, effect);
			currentBullet = nullptr;
		} else if(currentBullet) {
			currentBullet->addEffect(effect);
		} else if(effect.actType == aBeginBulletEffect) {
			currentBullet = std::make_shared<BulletPlan>(effect);
			toLaunch.push_back(currentBullet);
		} else
			addOwnEffect(effect);
	}
}

void SkillMove::addOwnEffect(const SkillEffectRow &effect)
{
	effects.add(effect);
	keepFirstAttackRect(atkRect, effect);
	if(effect.actType == aSpaceMove && int(effect.actValue2.number) == SkillSpaceMoveType::eOffsetToTarget)
		leapsToTarget = true;
}

void SkillMove::finishBullet(const std::shared_ptr<BulletPlan> &plan, const SkillEffectRow &launch)
{
	if(launch.actType == aStoreAsQTEBullet) {
		plan->holdBack(launch);
		const int level = launch.actValue1.number;
		heldBullets[level].push_back(plan);
	} else
		plan->setLaunch(launch);

	bullets.push_back(plan);
	// The last bullet tells how far the move reaches, while `atkRect` is the area of the first attack.
	bulletsFlyBack = plan->fliesBack;
	bulletRect = plan->getReach();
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
