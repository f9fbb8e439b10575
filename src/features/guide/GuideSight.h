#pragma once
#include "engine/Geometry.h"
#include "features/guide/GuideTable.h"

class Node;

// Finds the controls that guides point at.

bool isInFront(const std::string &screen); // nothing covers the screen, so its controls can be tapped
bool isOpen(const std::string &screen); // whether this dialog is open, even if another dialog covers it
Node *controlOf(const GuideStep &step); // null if the control doesn't exist or is hidden
Rect placeOf(const Node &control); // in world coordinates; a node without a size is as large as its visible children
