#pragma once
#include "core/Enums.h"
#include "engine/Geometry.h"
#include "net/ObjId.h"

class MainRole;

// The goal to which a task or the tutorial sends the hero.
struct PathGoal {
	AutoFindPathType::Value autoFindPathType = AutoFindPathType::eNpc;
	int scene = 0;
	ObjId npcid; // instance id, for eNpc
	Vec2 position; // for ePosition
};

// Lets the hero walk to a goal by himself. Using the joystick cancels this.
class AutoPath {
public:
	explicit AutoPath(MainRole &hero) : hero(hero) {}

	void autoFindPath(const PathGoal &goal);
	void cancelAutoFindPath() { mIsFindingPath = false; }
	// Stays true when the hero passes a portal on the way to another scene.
	bool isFindingPath() const { return mIsFindingPath; }

private:
	void walkToNpc(ObjId id);
	void walkToScene(int sceneRow);
	void walk(Vec2 destination);

	MainRole &hero;
	bool mIsFindingPath = false;
	int currentPathNumber = 0;
};
