#pragma once
#include "engine/Stage.h"

class MainRole;

// The runner of the game scene. Nothing runs in it yet.
class Game {
public:
	void start(Stage &) {}
	void clearVictoryCallback() {}
	MainRole *getMainRole() const { return nullptr; }	// before there is one
	bool isPendingNextDungeon() const { return false; } // on the way from one scene of a barrier to the next
};
