#pragma once
#include "scene/actors/Role.h"

// The player's hero. Nobody plays one yet.
class MainRole : public Role {
public:
	explicit MainRole(int resId) : Role(resId, ObjType::eMainRole) {}
	void autoFindPath(Vec2 /*to*/) {} // walks there
};
