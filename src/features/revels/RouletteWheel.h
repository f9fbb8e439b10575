#pragma once
#include "engine/Timers.h"

class Node;

// A wheel of fortune: eight fields around a pointer that turns to the drawn one, and lamps around the fields.
class RouletteWheel {
public:
	struct Parts {
		Node &pointer, &trail; // the trail follows the pointer while it is fast
		Node &fields; // contains a node for each field, tagged from 1
		Node &lamps; // an empty node in the middle of the wheel
	};
	explicit RouletteWheel(const Parts &parts);

	// Turns the pointer to a field, numbered from 1. `onStopped` isn't called if the turn is cancelled.
	void turnToField(int field, std::function<void()> onStopped);
	bool isTurning() const { return turnTimer.isRunning(); }
	void cancelTurn() { turnTimer.stop(); }
	void resetPointer(); // also cancels a turn

	enum class LampPattern { rest, run, cheer }; // cheer: celebrates a prize for a moment
	void setLampPattern(LampPattern pattern);

private:
	void createLamps();
	void setPointerAngle(float degrees, float lastStepDegrees);
	void onFieldPassed(int field);

	Parts parts;
	Timer turnTimer;
	int fieldAtPointer = 0; // 0 until the pointer has moved
};
