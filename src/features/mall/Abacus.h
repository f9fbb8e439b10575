#pragma once
#include "engine/Sprite.h"
#include <cstdint>

// A counting frame: its beads slide to the number that it shows. Two above the beam are worth five each, five below it
// one each.
class Abacus : public Node {
public:
	Abacus();

	void show(int64_t number); // its last nine digits

private:
	static constexpr int RODS = 9, FIVES = 2, ONES = 5;
	struct Rod {
		Sprite *fives[FIVES], *ones[ONES]; // from the beam outwards
	};
	void slide(Sprite &bead, float y, bool counts);

	Rod rods[RODS]; // from the right
};
