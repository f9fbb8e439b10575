#pragma once
#include "engine/Node.h"

// The root of what is shown: as large as the window's visible area.
class Stage : public Node {
public:
	Stage();
};
