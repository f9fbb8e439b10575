#pragma once
#include "core/Event.h"

class Hud;
class Label;

// What the battle's HUD shows in scenes of certain kinds, whatever their modes add: whether the others are to be seen,
// what was gathered.
class ScenePanels {
public:
	ScenePanels(Hud &hud, int sceneType);

	void hideOthers(bool hide); // for the player; they still fight

private:
	void countDrops();

	Hud &hud;
	Subscription drops;
};
