#pragma once
#include "engine/Sprite.h"

class Obj;

// Icons for the buffs of a fighter, in up to two rows beside the life bar.
class BuffIcons {
public:
	BuffIcons(std::initializer_list<Node *> markers,
			  int way); // each marker begins a row, null is skipped; 1 fills to the right, -1 to the left
	void fill(const Obj &from);
	void hide();

private:
	std::vector<Sprite *> slots;
};
