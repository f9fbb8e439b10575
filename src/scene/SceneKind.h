#pragma once
#include "core/Enums.h"
#include "hud/HudKind.h"
#include <optional>

// What the kinds of scenes differ in, a row each. What only one mode does stands in its SceneFeature.
struct SceneKind {
	bool serverDecides = false; // its battles
	bool readySign = false;		// before the first blow
	bool watches = false;		// the hero stays out, and the camera stands still
	bool ownWaves = false;		// the mode starts them
	// The hero's values are taken afresh from his record: always, in a barrier's first map, or not at all. Then his
	// life is so many times as much, and his sacred weapons are filled up, taken away or left as they are.
	enum When { always, firstMap, never } fresh = always;
	double life = 1;
	enum Weapons { none, filled, kept } sacredWeapons = filled;
	std::optional<HudKind> hud; // in place of the common battle HUD, or over it
};

const SceneKind &sceneKind(int type); // the simulator's for a number that is no kind
