#pragma once
#include "net/messages/pt_12.h"

// Keeps the scene in step with the server. It knows of no other players yet.
class SceneController {
public:
	const DATA_SCENE_USER *getOtherRoleInfo(ObjId /*player*/) const { return nullptr; }
};
