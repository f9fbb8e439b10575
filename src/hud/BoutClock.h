#pragma once
#include "engine/Node.h"
#include <array>

class Sprite;

// The clock of the current bout in digit images, such as 02:45. Centred on its position.
class BoutClock : public Node {
public:
	BoutClock();

protected:
	void update(double dt) override;

private:
	std::array<Sprite *, 4> digits;
	int shownSeconds = -1; // -1 until the first update
};

class PlateClock : public BoutClock {
public:
	PlateClock();
};
