#pragma once
#include "engine/Node.h"

class Obj;

// For developers: display hit boxes if the setting `skillDebug` is on.
void showHitBox(Obj &obj); // the area where a fighter can be hit, or the area that a bullet touches
void showAtkRect(Node &effectLayer, const Obj &obj); // the range of the current move, for a second
