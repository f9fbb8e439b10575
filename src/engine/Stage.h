#pragma once
#include "engine/Node.h"

// The root of the node tree on the screen. It is as large as the window's visible area.
class Stage : public Node {
public:
	Stage();
};
