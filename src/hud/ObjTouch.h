#pragma once
#include "core/Event.h"
#include "engine/Touch.h"

class Obj;

// A tap on something in the scene, and where on the screen.
inline constexpr EventName<Obj &, Vec2> ON_OBJ_TOUCH{"ON_OBJ_TOUCH"};

// Tells of the first of these objects that lies under a touch of their layer. The touch goes on to whoever listens.
void onObjLayerTouch(const Touch &touch, const Node &layer, const std::vector<Obj *> &objs);

// In town the hero walks to the NPC that was tapped, and another player's name opens.
void answerTownTouch(const Obj &obj);
