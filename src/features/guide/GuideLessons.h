#pragma once
#include <memory>
#include <set>

struct GuideStep;

// The player's progress within a step.
struct GuideProgress {
	bool isDone = false; // the player did what the step asks
	bool isDoneAutomatically = false; // the step was completed without the player
	bool hidesFinger = false; // an animation or a message comes first; no control is pointed at meanwhile
};

// Starts the special effects of a step, such as holding back the monsters. They end when the returned object is
// destroyed; until then they may change `progress`. A step without special effects returns null.
std::shared_ptr<void> startStepEffects(int guide, int stepNumber, const GuideStep &step, GuideProgress &progress);

// Opens the screen on which a follow-up guide starts. This is all that the first step of such a guide does.
void openStartScreen(int guide);

// Whether the player did what a step teaches in a fight. This needs the set of all buttons pressed since the step
// began, because fight buttons send events instead of taps.
bool isFightStepDone(int guide, int stepNumber, const std::set<int> &pressedButtons);
