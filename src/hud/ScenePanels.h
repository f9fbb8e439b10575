#pragma once

class Hud;

// What the battle's HUD shows in scenes of certain kinds, whatever their modes add: the chat's last line, and whether
// the others are to be seen.
class ScenePanels {
public:
	ScenePanels(Hud &hud, int sceneType);

	void hideOthers(bool hide); // for the player; they still fight

private:
	Hud &hud;
};
