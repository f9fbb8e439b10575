#pragma once
#include "engine/Stage.h"

// The runner of the game scene. Nothing runs in it yet.
class Game {
public:
	void start(Stage &) {}
	void clearVictoryCallback() {}
};
