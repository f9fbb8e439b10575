#pragma once
#include "core/Event.h"
#include "engine/Touch.h"

class Obj;

// An object in the scene was tapped, at this position on the screen.
inline constexpr EventName<Obj &, Vec2> ON_OBJ_TOUCH{"ON_OBJ_TOUCH"};

// Triggers ON_OBJ_TOUCH for the first of these objects that is under the touch.
void onObjLayerTouch(const Touch &touch, const Node &layer, const std::vector<Obj *> &objs);

// Handles a tap in town: the hero walks to an NPC, or a panel about another player opens.
void onTownObjTapped(const Obj &obj);
