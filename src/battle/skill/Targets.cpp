#include "battle/skill/Targets.h"
#include "battle/fighter/Obj.h"
#include "battle/skill/SkillMove.h"
#include "scene/Scene.h"

Rect getEffectRect(const Obj &user, const SkillEffectRow &effect)
{
	return user.relativeRectToMap(effectRangeToRect(effect), user.isFaceLeft());
}

bool checkTargetFilter(const Obj &attacker, const Obj &target, TargetFilters filters)
{
	const bool dead = target.attr.hp <= 0;
	const auto state = target.getState();
	if(target.invulnerable.isRunning() || (&attacker == &target && !filters.has('D')))
		return false;
	if(dead && !filters.has('C'))
		return false;
	if(!dead && (state == ObjState::eLAY || state == ObjState::eRECOVER) && !filters.has('E'))
		return false;
	if(state == ObjState::eFLOAT &&
	   !(filters.has('F') && attacker.floatFilter.contains(target.getCurrentFloatingHeight())))
		return false;
	if(target.isSuperBody() && !filters.has('G'))
		return false;
	return isEnemy(attacker.side, target.side) == (filters.has('A') || filters.has('F')) &&
		   isFriend(attacker.side, target.side) == filters.has('B');
}

std::vector<Obj *> findTargets(const DueSkillEffect &due)
{
	return findTargets(due, due.effect.targetFilters);
}

std::vector<Obj *> findTargets(const DueSkillEffect &due, TargetFilters filters)
{
	if(due.bulletTarget)
		return checkTargetFilter(due.user, *due.bulletTarget, filters) ? std::vector{due.bulletTarget}
																	   : std::vector<Obj *>{};
	const Scene *scene = due.user.scene();
	if(!scene)
		return {};
	return scene->getAttackObjsByArea(due.user, getEffectRect(due.user, due.effect), filters);
}

std::vector<Obj *> findUndodgedTargets(const DueSkillEffect &due)
{
	auto targets = findTargets(due);
	std::erase_if(targets, [&](Obj *target) { return due.user.dodges.hasJustDodged(target->getInstID()); });
	return targets;
}
