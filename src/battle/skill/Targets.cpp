/*
 * Decides whom a skill effect reaches. An effect with a bullet target can reach only that fighter,
 * who still has to pass `checkTargetFilter`; for other effects, the scene gets the effect's
 * rectangle and the filters and returns the fighters.
 */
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
	using namespace SkillTargetFilterType;
	// No filter lets an attack reach an invulnerable target.
	const bool isItself = &attacker == &target;
	if(target.invulnerable.isRunning() || (isItself && !filters.has(afSponsor)))
		return false;

	const auto state = target.getState();
	const bool isDead = target.attr.hp <= 0;
	// The dead are left out here, so they need only `afDeath`, even while they lie on the ground.
	const bool isOnGround = !isDead && (state == ObjState::eLAY || state == ObjState::eRECOVER);
	if(isDead && !filters.has(afDeath))
		return false;
	if(isOnGround && !filters.has(afLaying))
		return false;
	if(state == ObjState::eFLOAT) {
		// A floating target needs both the filter and a height within the attacker's range.
		const bool isInReach = attacker.floatFilter.contains(target.getCurrentFloatingHeight());
		if(!filters.has(afFloating) || !isInReach)
			return false;
	}
	if(target.isSuperBody() && !filters.has(afSuperBody))
		return false;

	// `afFloating` counts as reaching enemies, even without `afEnemy`. With `afEnemy` alone, the
	// target has to be an enemy and must not be a friend.
	const bool reachesEnemies = filters.has(afEnemy) || filters.has(afFloating);
	const bool reachesFriends = filters.has(afFriend);
	return isEnemy(attacker.side, target.side) == reachesEnemies &&
		   isFriend(attacker.side, target.side) == reachesFriends;
}

std::vector<Obj *> findTargets(const DueSkillEffect &due)
{
	return findTargets(due, due.effect.targetFilters);
}

std::vector<Obj *> findTargets(const DueSkillEffect &due, TargetFilters filters)
{
	if(due.bulletTarget) {
		if(!checkTargetFilter(due.user, *due.bulletTarget, filters))
			return {};
		return {due.bulletTarget};
	}

	const Scene *scene = due.user.scene();
	if(!scene)
		return {};
	return scene->getAttackObjsByArea(due.user, getEffectRect(due.user, due.effect), filters);
}

std::vector<Obj *> findUndodgedTargets(const DueSkillEffect &due)
{
	auto targets = findTargets(due);
	// Keeps the order of the remaining targets.
	std::erase_if(targets, [&](Obj *target) { return due.user.dodges.hasJustDodged(target->getInstID()); });
	return targets;
}
