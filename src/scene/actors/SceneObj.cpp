/*
 * Creates scene objects that start with 1 hp and stand still in time while hidden.
 */
#include "scene/actors/SceneObj.h"

std::shared_ptr<SceneObj> SceneObj::create(int resId)
{
	return std::make_shared<SceneObj>(resId);
}

SceneObj::SceneObj(int resId) : Obj(resId, ObjType::eSceneObj)
{
	attr.hp = 1;
}

void SceneObj::step(double dt)
{
	if(visible())
		Obj::step(dt);
}
