#pragma once
#include "engine/Geometry.h"

class Node;

// What a step of the tutorial points at on the HUD that stands.
struct HudTarget {
	Node *node = nullptr; // null for nothing
	Size size;			  // of the hole that shows it
	const char *shape = nullptr;
};
HudTarget hudGuideTarget(int guide, int step);
