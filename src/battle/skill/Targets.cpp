#include "battle/skill/Targets.h"
#include "battle/fighter/Obj.h"
#include "battle/skill/SkillMove.h"
#include "scene/Scene.h"

Rect getEffectRect(const Obj &user, const SkillEffectRow &effect)
{
	return user.ahead(effectRangeToRect(effect), user.isFaceLeft());
}

bool checkTargetFilter(const Obj &attacker, const Obj &target, TargetFilters filters)
{
	const bool dead = target.attr.hp <= 0;
	const auto state = target.getState();
	if(target.invulnerable.running() || (&attacker == &target && !filters.has('D')))
		return false;
	if(dead && !filters.has('C'))
		return false;
	if(!dead && (state == ObjState::eLAY || state == ObjState::eRECOVER) && !filters.has('E'))
		return false;
	if(state == ObjState::eFLOAT &&
	   !(filters.has('F') && attacker.floatFilter.holds(target.getCurrentFloatingHeight())))
		return false;
	if(target.isSuperBody() && !filters.has('G'))
		return false;
	return isEnemy(attacker.side, target.side) == (filters.has('A') || filters.has('F')) &&
		   isFriend(attacker.side, target.side) == filters.has('B');
}

std::vector<Obj *> targetsOf(const SkillPoint &at)
{
	return targetsOf(at, at.effect.targetFilters);
}

std::vector<Obj *> targetsOf(const SkillPoint &at, TargetFilters filters)
{
	if(at.struck)
		return checkTargetFilter(at.user, *at.struck, filters) ? std::vector{at.struck} : std::vector<Obj *>{};
	const Scene *scene = at.user.scene();
	if(!scene)
		return {};
	return scene->getAttackObjsByArea(at.user, getEffectRect(at.user, at.effect), filters);
}

std::vector<Obj *> undodged(const SkillPoint &at)
{
	auto targets = targetsOf(at);
	std::erase_if(targets, [&](Obj *target) { return at.user.dodges.has(target->getInstID()); });
	return targets;
}
