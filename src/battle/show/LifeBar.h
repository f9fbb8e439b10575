#pragma once
#include "engine/Geometry.h"

class Obj;

// A separate life bar above a fighter. The caller has to update it on ON_HP_CHANGE.
void attachLifeBar(Obj &fighter, Vec2 at, Size scale);
void updateLifeBar(Obj &fighter); // does nothing without a life bar
