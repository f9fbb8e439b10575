#pragma once
#include "battle/fighter/Obj.h"
#include "scene/Scene.h"
#include <cmath>
#include <map>

// The health of the scene's living monsters, rounded up as in the messages to clients.
inline std::map<ObjId, double> monsterHealth()
{
	std::map<ObjId, double> healthById;
	for(Obj *obj : the<Scene>().findObjsByType(ObjType::eMonster))
		if(obj->attr.hp > 0)
			healthById[obj->getInstID()] = std::ceil(obj->attr.hp);
	return healthById;
}
