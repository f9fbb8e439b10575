#pragma once
#include "core/Enums.h"
#include "hud/HudKind.h"
#include <optional>

// What the kinds of scenes differ in, a row each. What only one mode does stands in its SceneFeature.
struct SceneKind {
	bool serverDecides = false; // its battles
	bool serverClearsAreas = false;
	bool crowded = false; // of others only the common skills are seen
	bool mayHideOthers = false; // altogether, by a button of the HUD
	bool chat = false; // the HUD shows its last line
	bool general = false; // the player's own fights beside the hero
	bool ghosts = false; // who falls goes on as one
	bool refereed = true; // its kills and defeats are the common way's
	bool ownDefeat = false; // the mode sees to the hero's death itself
	bool readySign = false; // before the first blow, when the mode says so; or at once
	bool signAtOnce = false; // in its first map
	bool watches = false; // the hero stays out, and the camera stands still
	bool gallops = false; // so a long frame is taken in parts
	bool ownWaves = false; // the mode starts them
	bool countlessWaves = false; // so their monsters are made as they come
	bool findsNothing = false; // to keep: no message would tell the server of it
	// Except in later maps of a barrier the hero's values are taken afresh from his record. His life is so many times
	// as much, and his sacred weapons are filled up, taken away or left as they are.
	bool fresh = true;
	double life = 1;
	enum Weapons { none, filled, kept } sacredWeapons = filled;
	std::optional<HudKind> hud; // its own, over the common one, which loses its corners; or alone, see HudKind
};

const SceneKind &sceneKind(int type); // the simulator's for a number that is no kind
