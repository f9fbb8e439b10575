#pragma once
#include "engine/Geometry.h"
#include "net/ObjId.h"
#include <memory>

class AssistNPC;
class EscapeNPC;
class Obj;

// Characters on the hero's side: escorted NPCs, and generals who fight.

// The NPC follows the hero. Unless `joins` is true, he joins the scene together with the hero's other followers.
std::shared_ptr<EscapeNPC> createEscapeNPC(Vec2 at, int monsterId, ObjId id = {}, bool joins = false);
void removeEscapeNPC(Obj &npc); // call when the NPC has escaped

struct AssistWay {
	ObjId id; // if left out, the general gets a new one
	bool joins = false; // joins the scene at once
	bool follows = true; // follows the hero
};
std::shared_ptr<AssistNPC> createAssistNPC(Vec2 at, int monsterId, AssistWay how = {}); // null if the id is unknown
