#pragma once
#include "engine/Sprite.h"

class Obj;

// The states of a fighter, in up to two rows beside his bars.
class BuffIcons {
public:
	BuffIcons(std::initializer_list<Node *> markers,
			  int way); // where the rows begin, null for none; 1 goes right, -1 left
	void fill(const Obj &from);
	void hide();

private:
	std::vector<Sprite *> slots;
};
