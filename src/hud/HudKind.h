#pragma once

// Each stands at most once. Those from `expedition` on belong to one battle and are new in each.
enum class HudKind {
	town,
	fighting, // under every battle but the two with a HUD of their own: the runner and the expedition
	parkour,
	expedition,
	guildBattleFinal,
	team3v3,
	duel,
	count
};
