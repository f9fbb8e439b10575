#pragma once
#include "battle/fighter/Deadline.h"
#include "engine/Geometry.h"

class Obj;

// Attached to a fighter whom the server has pushed away. While `deadline` is running, the blow that caused the push
// must not push the fighter a second time when this client displays it.
struct ReportedPush {
	Deadline deadline;
};

// Reports of a fighter's own client, or of the server that controls him. They arrive late, so what happens depends on
// what the fighter does on this client meanwhile:
//
//	               | walk                               | stop                        | skill
//	thrown up      | ignored                            | ignored                     | ignored
//	knocked down   | begins if no interruption follows  | ignored                     | only with a super body
//	uses a skill   | steers it if possible, or begins   | waits until the skill ends  | begins
//	anything else  | begins                             | he walks to that place      | begins
//
// "Thrown up" and "knocked down" mean a moment ago, so that his own client can't know it yet. The dead, fighters who
// jump and monsters that still wait don't interrupt what they do.

// Starts a walk, or steers the skill that the fighter performs. `velocity` is zero if a blow has interrupted his walk.
// A small difference in position is corrected during the walk, a large one at once.
void startRemoteWalk(Obj &obj, Vec2 from, Vec2 velocity);
void stopRemoteWalk(Obj &obj, Vec2 at);
void cancelRemoteWalk(Obj &obj); // for a walk whose end will not be reported

// Starts a skill's move. `dir` is 0 for left and 1 for right, as in the messages.
void startRemoteSkillAttack(Obj &obj, int dir, int skillId, int level, int step);
void turnToDirection(Obj &obj, int dir);
