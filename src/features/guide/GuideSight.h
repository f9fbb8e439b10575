#pragma once
#include "engine/Geometry.h"
#include "features/guide/GuideTable.h"

class Node;

// Finds the controls that guides point at.

bool isInFront(const std::string &screen); // nothing covers it, so its controls can be tapped
bool isOpen(const std::string &screen); // for dialogs; others may cover it
Node *controlOf(const GuideStep &step); // null when it isn't there or doesn't show
Rect placeOf(const Node &control); // in world coordinates; a node without a size is as large as its visible children
