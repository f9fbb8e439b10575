#pragma once
#include "battle/fighter/Deadline.h"
#include "engine/Geometry.h"

class Obj;

// An extra of a fighter whom the server has pushed away. While it runs, the blow that caused the push must not push him
// again when it is displayed here.
struct ToldPush {
	Deadline runs;
};

// Apply the walks of a fighter who is controlled by another client or the server. A small difference in position is
// corrected during the walk, a large one at once.
void startRemoteWalk(Obj &obj, Vec2 from, Vec2 velocity);
void stopRemoteWalk(Obj &obj, Vec2 at);
void forgetRemoteWalk(Obj &obj); // when no more reports of its end will come

// Applies a skill's move in the same way. `dir` is 0 for left and 1 for right.
void startRemoteSkillAttack(Obj &obj, int dir, int skillId, int level, int step);
void turnTo(Obj &obj, int dir);
