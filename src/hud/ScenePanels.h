#pragma once
#include "core/Event.h"

class Hud;
class Label;

// What the battle's HUD shows in scenes of certain kinds, whatever their modes add: whether the others are to be seen,
// what was gathered, which floor of the tower this is.
class ScenePanels {
public:
	ScenePanels(Hud &hud, int sceneType);

	void hideOthers(bool hide); // for the player; they still fight
	void check_and_show_tower_floor();

private:
	void countDrops();

	Hud &hud;
	Subscription drops;
};
