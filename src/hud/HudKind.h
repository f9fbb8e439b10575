#pragma once

// There is at most one HUD of each kind. If a new kind belongs to a single battle, add it to HUDS_OF_ONE_BATTLE in
// Huds.cpp, too.
enum class HudKind {
	town,
	fighting, // in all battles except the runner and the expedition, which have HUDs of their own
	parkour,
	expedition,
	guildBattleFinal,
	team3v3,
	duel,
	count
};
