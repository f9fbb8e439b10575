#pragma once
#include <memory>
#include <set>

struct GuideStep;

// How far the player is with a step.
struct GuideProgress {
	bool used = false; // he did what it asks
	bool byItself = false; // it asked for nothing
	bool watches = false; // something shows that he is to see first, or to answer; nothing is pointed at meanwhile
};

// What some steps do besides pointing at a control, as long as the answer is held.
std::shared_ptr<void> teach(int guide, int number, const GuideStep &step, GuideProgress &progress);

// The first step of a guide that goes on from another one has no control.
void openScreenOf(int guide);

// Whether the player did what is taught in a fight, by what he has pressed there: buttons have no tap of their own.
bool didIt(int guide, int number, const std::set<int> &input);
