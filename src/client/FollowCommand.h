#pragma once
#include "client/FightCommand.h"

// Plays like a beginner: taps where the tutorial's finger points, presses the buttons of result screens, and closes
// dialogs that were left open.
class FollowCommand {
public:
	bool operator()(const std::string &level); // returns true when the hero has this level and is back in town

private:
	void doNextStep();
	void tapAndWait(Vec2 position);

	FinishingBlow finishingBlow;
	double lastActionTime = 0;
};
