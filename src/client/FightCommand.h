#pragma once
#include "client/PressCommand.h"

void startAutoBattle(); // if the hero can fight and doesn't do so yet

// In the quick-time event after the defeat of a boss, presses the attack button again and again.
class FinishingBlow {
public:
	bool update(); // presses or releases the button; returns false if there is no such event

private:
	bool isPressed = false;
};

// Lets the hero fight automatically until he wins. A lost barrier is entered again, but the third defeat in a row is an
// error.
class FightCommand {
public:
	bool operator()(const std::string &); // returns true when the hero has won

private:
	void onDefeat();

	FinishingBlow finishingBlow;
	int lostBarrier = 0; // has to be entered again; 0 for none
	int defeatsInARow = 0;
	PressCommand pressContinue;
};
