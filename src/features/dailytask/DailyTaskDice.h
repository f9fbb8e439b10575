#pragma once
#include "battle/show/Graph.h"

// A die that rolls over the screen and stops with this face up.
class DailyTaskDice : public Graph {
public:
	DailyTaskDice(int face, std::function<void()> onStopped);

protected:
	void initAfterResLoaded() override;
	void animationHandler(const std::string &movement) override;

private:
	const int face;
	std::function<void()> onStopped;
};

// Throws one or two dice in the middle of the screen, in front of the dialogs. Calls `onStopped` when they lie still.
void throwDice(const std::vector<int> &faces, std::function<void()> onStopped);
void removeDice(); // removes dice that still roll; their callback isn't called
