#pragma once
#include "engine/Sprite.h"
#include <cstdint>

// An abacus that shows a number. On each rod, the two beads above the beam count five each, the five below it one each.
class Abacus : public Node {
public:
	Abacus();

	void showNumber(int64_t number); // shows the last nine digits

private:
	static constexpr int RODS = 9, FIVES = 2, ONES = 5;
	struct Rod {
		Sprite *fives[FIVES], *ones[ONES]; // from the beam outwards
	};
	Sprite &addBead(float x);
	void moveBead(Sprite &bead, float y, bool isCounted);

	Rod rods[RODS]; // the rightmost first
};
