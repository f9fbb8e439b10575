#pragma once
#include "battle/fighter/Deadline.h"
#include "engine/Geometry.h"

class Obj;

// Attached to a fighter whom the server has pushed away. While `deadline` is running, the blow that caused the push
// must not push the fighter a second time when this client displays it.
struct ReportedPush {
	Deadline deadline;
};

// Apply the walks of a fighter who is controlled by another client or the server. A small difference in position is
// corrected during the walk, a large one at once. A zero velocity means that a blow has stopped the fighter.
void startRemoteWalk(Obj &obj, Vec2 from, Vec2 velocity);
void stopRemoteWalk(Obj &obj, Vec2 at);
void cancelRemoteWalk(Obj &obj); // for a walk whose end will not be reported

// Starts a skill's move that the server or another client has reported. `dir` is 0 for left and 1 for right.
void startRemoteSkillAttack(Obj &obj, int dir, int skillId, int level, int step);
void turnToDirection(Obj &obj, int dir);
