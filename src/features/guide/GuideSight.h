#pragma once
#include "engine/Geometry.h"
#include "features/guide/GuideTable.h"

class Node;

// Finds the controls that guides point at.

bool isScreenInFront(const std::string &screen); // nothing covers the screen, so its controls can be tapped
bool isDialogOpen(const std::string &screen); // whether this dialog is open, even if another dialog covers it
Node *findControl(const GuideStep &step); // null if the control doesn't exist or is hidden
// Returns world coordinates. A node without a size counts as large as its visible children.
Rect getControlArea(const Node &control);
float getDistance(const Rect &a, const Rect &b); // horizontal plus vertical, between the lower left corners
