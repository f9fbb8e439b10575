#pragma once
#include "core/Enums.h"
#include "engine/Geometry.h"
#include "net/ObjId.h"

class MainRole;

// Where a task or the tutorial sends the hero.
struct PathGoal {
	AutoFindPathType::Value autoFindPathType = AutoFindPathType::eNpc;
	int scene = 0;
	ObjId npcid; // of eNpc: its instance
	Vec2 position; // of ePosition
};

// The way that the hero walks by himself. The player's stick ends it.
class AutoPath {
public:
	explicit AutoPath(MainRole &hero) : hero(hero) {}

	void autoFindPath(const PathGoal &goal);
	void cancelAutoFindPath() { mIsFindingPath = false; }
	bool isFindingPath() const { return mIsFindingPath; } // on the way to another scene also after its portal

private:
	void toNpc(ObjId id);
	void toScene(int wanted);
	void walk(Vec2 to);

	MainRole &hero;
	bool mIsFindingPath = false;
	int number = 0; // of the last path
};
