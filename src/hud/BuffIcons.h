#pragma once
#include "engine/Sprite.h"

class Obj;

// Icons for the buffs of a fighter, in up to two rows beside the life bar.
class BuffIcons {
public:
	// Each marker is the place of a row's first icon. Null markers are skipped. `direction` is 1 to fill the rows to
	// the right, -1 to the left.
	BuffIcons(std::initializer_list<Node *> markers, int direction);
	void showBuffsOf(const Obj &fighter);
	void hide();

private:
	std::vector<Sprite *> slots;
};
