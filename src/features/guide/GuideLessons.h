#pragma once
#include <memory>
#include <set>

struct GuideStep;

// The player's progress within a step.
struct GuideProgress {
	bool used = false; // the player did what the step asks
	bool byItself = false; // the step was completed without the player
	bool watches = false; // an animation or a message comes first; no control is pointed at meanwhile
};

// Starts the special effects of a step, such as holding back the monsters. They end when the returned object is
// destroyed. A step without special effects returns null.
std::shared_ptr<void> teach(int guide, int number, const GuideStep &step, GuideProgress &progress);

// Opens the screen on which a follow-up guide starts. The first step of such a guide has no control.
void openScreenOf(int guide);

// Whether the player did what a step teaches in a fight. This needs the set of all buttons pressed since the step
// began, because fight buttons send events instead of taps.
bool didIt(int guide, int number, const std::set<int> &input);
