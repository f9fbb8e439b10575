#pragma once
#include "engine/Node.h"

class Obj;

// What a fight reckons with, made visible while somebody works on skills (the setting `skillDebug`).
void showHitBox(Obj &obj); // where a fighter can be hit, and what a bullet touches
void showAtkRect(Node &effectLayer, const Obj &obj); // how far its move reaches, for a second
