#pragma once
#include "engine/Node.h"
#include <array>

class Sprite;

// The clock of the bout that is on, in painted digits: 02:45. Round the middle of its place.
class BoutClock : public Node {
public:
	BoutClock();

protected:
	void update(double dt) override;

private:
	std::array<Sprite *, 4> digits;
	int shown = -1;
};

// The same where nothing else stands behind it.
class PlateClock : public BoutClock {
public:
	PlateClock();
};
