#pragma once
#include "engine/Geometry.h"
#include "features/guide/GuideTable.h"

class Node;

// Where a guide's steps find their controls.

bool isInFront(const std::string &screen); // of all that stands: only there can anything be tapped
bool isOpen(const std::string &screen); // a dialog, also below others
Node *controlOf(const GuideStep &step); // null when it isn't there or doesn't show
Rect placeOf(const Node &control); // in the world; what has no size of its own is as large as what it shows
