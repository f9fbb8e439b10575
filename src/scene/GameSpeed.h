#pragma once
#include "engine/Timers.h"
#include "scene/PausedLayers.h"

// Pauses the fight, or slows the game down.
class GameSpeed {
public:
	// Pauses the fight, its clock and its figures, but not the engine's time. Meanwhile, `getPauseLayer` holds the
	// layers.
	void pause();
	void resume();
	bool getPauseState() const;
	Node *getPauseLayer() const { return pausedLayers.layersParent(); } // null unless the game is paused

	void slowDown(double seconds = 3, double scale = 0.15); // `seconds` are real time
	void slowDownEnd();

private:
	PausedLayers pausedLayers;
	std::shared_ptr<void> slowMotion; // time is scaled while this exists
	Timer slowMotionEnd;
};
