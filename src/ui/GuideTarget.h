#pragma once
#include "engine/Geometry.h"

class Node;

// What a step of the tutorial points at, and the hole in the dark that lets the player touch it.
struct GuideTarget {
	Node *node = nullptr; // null for nothing
	Size size;
	const char *shape = nullptr; // the frame that cuts the hole; null for the usual one
};
