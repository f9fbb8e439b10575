#pragma once
#include "battle/fighter/Deadline.h"
#include "engine/Geometry.h"

class Obj;

// An extra of somebody whom a blow drives away by the server's word, which came before the blow itself is seen here.
struct ToldPush {
	Deadline runs;
};

// What somebody else's client or the server tells of a fighter's walks. A small difference in place is made good on the
// way, a large one at once.
void startRemoteWalk(Obj &obj, Vec2 from, Vec2 velocity);
void stopRemoteWalk(Obj &obj, Vec2 at);
void forgetRemoteWalk(Obj &obj); // nobody tells any more where it ends

// The same of a skill's move. `dir` is 0 for left and 1 for right.
void startRemoteSkillAttack(Obj &obj, int dir, int skillId, int level, int step);
void turnTo(Obj &obj, int dir);
