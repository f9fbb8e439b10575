#pragma once
#include "engine/Node.h"

// What the player sees while a scene is made ready. Nothing yet.
class PreloadUI : public Node {
public:
	void setTotal(int /*steps*/) {}
	void setCurrent(int /*step*/) {}
};
