#pragma once

// There is at most one HUD of each kind. The kinds from `expedition` on belong to a single battle, so the next battle
// creates them again.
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
