#pragma once
#include "battle/Obj.h"

// The player's hero. Nobody plays one yet.
class MainRole : public Obj {
public:
	explicit MainRole(int resId) : Obj(resId, ObjType::eMainRole) {}
	void autoFindPath(Vec2 /*to*/) {} // walks there
};
