#pragma once
#include "core/Enums.h"
#include "hud/HudKind.h"
#include <optional>

// The differences between the kinds of scenes, one row each. Behaviour of a single mode belongs in its SceneFeature.
struct SceneKind {
	bool serverDecides = false; // the server decides the battles, see BattleAuthority
	bool serverClearsAreas = false;
	bool crowded = false; // sacred weapons of other players aren't displayed
	bool mayHideOthers = false; // a button of the HUD hides other players
	bool chat = false; // the HUD shows the latest chat message
	bool general = false; // the player's general (a computer-controlled ally) fights beside the hero
	bool ghosts = false; // dead players continue as ghosts
	bool refereed = true; // BattleReferee handles kills and defeats
	bool ownDefeat = false; // the mode handles the hero's death itself
	bool readySign = false; // a sign is shown before the fight, when the mode asks for it
	bool signAtOnce = false; // the sign is shown on entry, without being asked for
	bool heroWatches = false; // the hero doesn't take part, and the camera doesn't move
	bool splitsLongFrames = false; // the hero rides so fast that long frames have to be split, see Game::frame
	bool ownWaves = false; // the mode starts the waves of monsters itself
	bool countlessWaves = false; // too many monsters to preload them
	bool noPermanentDrops = false; // monsters drop nothing that the player could keep: the server isn't told of drops
	// With `resetsHero`, the hero's values are reset to those of his role when he enters, except on later maps of a
	// barrier (campaign level). His life is multiplied by `life`, and his sacred weapons are refilled, removed or kept.
	bool resetsHero = true;
	double life = 1;
	enum Weapons { none, filled, kept } sacredWeapons = filled;
	std::optional<HudKind> hud; // a HUD that is shown in addition to the usual one or instead of it, see HudKind
};

const SceneKind &sceneKind(int type); // for unknown types, the row of the simulator
