/*
 * Decides who may hit whom by a chain of rules in which the first that applies wins: self and
 * caller, enemy type, camps, then object types.
 */
#include "battle/fighter/Side.h"
#include <algorithm>

namespace {
template <size_t N> bool among(ObjType::Value type, const ObjType::Value (&list)[N])
{
	return std::find(std::begin(list), std::end(list), type) != std::end(list);
}

constexpr ObjType::Value THINGS[] = {ObjType::eUnknown,	 ObjType::ePortal,	 ObjType::eFlyEffect,
									 ObjType::eSceneObj, ObjType::eDropItem, ObjType::eMount};
constexpr ObjType::Value HEROES[] = {ObjType::eMainRole, ObjType::eRole, ObjType::eAssistNPC};
constexpr ObjType::Value TARGETS_OF_MONSTERS[] = {ObjType::eMainRole, ObjType::eRole, ObjType::eAssistNPC,
												  ObjType::eEscapeNPC};
}

bool isEnemy(const Side &self, const Side &other)
{
	if(&self == &other || (self.caller && self.caller == other.id))
		return false;
	const bool isBullet = self.type == ObjType::eFlyEffect;
	// An empty enemyType equals no type. This comes before the camps, so even a member of the same
	// camp can be an enemy, but a bullet spares its shooter.
	if(self.enemyType == other.type)
		return !isBullet || self.owner != other.id;
	if(self.camp && other.camp)
		return self.camp != other.camp;
	// Things and arriving fighters are spared only here, after the enemy type and the camps had no
	// say.
	if(among(other.type, THINGS) || other.arriving)
		return false;

	// A bullet counts as its shooter: one from a monster may hit heroes.
	const auto fighterType = isBullet ? self.ownerType : self.type;
	if(fighterType == ObjType::eMonster)
		return among(other.type, TARGETS_OF_MONSTERS);
	return among(fighterType, HEROES) && other.type == ObjType::eMonster;
}

bool isFriend(const Side &self, const Side &other)
{
	if(&self == &other)
		return false;
	if(self.camp && other.camp)
		return self.camp == other.camp;
	// Without two camps only monsters are friends; two heroes are neither friends nor enemies.
	return self.type == ObjType::eMonster && other.type == ObjType::eMonster;
}
