#pragma once
#include "engine/Sprite.h"
#include <cstdint>

// An abacus that shows a number. On each rod, the two beads above the beam count five each, the five below it one each.
class Abacus : public Node {
public:
	Abacus();

	void show(int64_t number); // shows the last nine digits

private:
	static constexpr int RODS = 9, FIVES = 2, ONES = 5;
	struct Rod {
		Sprite *fives[FIVES], *ones[ONES]; // from the beam outwards
	};
	void slide(Sprite &bead, float y, bool counts);

	Rod rods[RODS]; // the rightmost first
};
