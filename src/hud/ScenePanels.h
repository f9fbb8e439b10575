#pragma once

class Hud;

// Parts of the battle's HUD that depend on the kind of scene: the latest chat line, and the button that hides other
// players.
class ScenePanels {
public:
	ScenePanels(Hud &hud, int sceneType);

	void setOtherPlayersHidden(bool hidden); // only hides their figures; they still fight

private:
	Hud &hud;
};
