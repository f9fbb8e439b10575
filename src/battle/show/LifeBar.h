#pragma once
#include "engine/Geometry.h"

class Obj;

// A bar of life of its own over whoever stands in a scene. Whoever attached it lets it follow ON_HP_CHANGE.
void attachLifeBar(Obj &fighter, Vec2 at, Size scale);
void updateLifeBar(Obj &fighter); // nothing for who has none
