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
constexpr ObjType::Value PREY[] = {ObjType::eMainRole, ObjType::eRole, ObjType::eAssistNPC, ObjType::eEscapeNPC};
}

bool isEnemy(const Side &of, const Side &other)
{
	if(&of == &other || (of.caller && of.caller == other.id))
		return false;
	const bool bullet = of.type == ObjType::eFlyEffect;
	if(of.enemyType == other.type)
		return !bullet || of.owner != other.id;
	if(of.camp && other.camp)
		return of.camp != other.camp;
	if(among(other.type, THINGS) || other.arriving)
		return false;
	const auto type = bullet ? of.ownerType : of.type;
	return (among(type, HEROES) && other.type == ObjType::eMonster) ||
		   (type == ObjType::eMonster && among(other.type, PREY));
}

bool isFriend(const Side &of, const Side &other)
{
	if(&of == &other)
		return false;
	if(of.camp && other.camp)
		return of.camp == other.camp;
	return of.type == ObjType::eMonster && other.type == ObjType::eMonster;
}
