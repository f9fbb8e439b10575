/*
 * Holds one constant row of settings per scene type and finds the row for a given type. A row
 * names only what differs from the defaults in SceneKind, so a changed default reaches every row
 * that doesn't mention the field. The rows are fixed at compile time, and callers get a reference
 * into the table instead of a copy.
 */
#include "scene/SceneKind.h"
#include <algorithm>

namespace {
using enum SceneType::Value;
using Kind = SceneKind;

// The first row has to stay first, since sceneKind falls back on it by position. The order of the
// others has no effect as long as each type occurs once; of two rows with the same type, the
// search would only find the upper one.
constexpr struct {
	SceneType::Value type;
	// The designators must follow the order of the fields in SceneKind, or the row doesn't
	// compile. Omitted fields keep their defaults: stTower sets two, so its battles are refereed,
	// the hero's life is multiplied by 1, his sacred weapons are refilled and hud stays empty.
	SceneKind kind;
} KINDS[] = {
	{stSimulator, {.sacredWeapons = Kind::none}}, // the first row is also used for unknown types
	{stTown, {.sacredWeapons = Kind::none}},
	{stCopy, {.general = true, .readySign = true, .signAtOnce = true}},
	{stWorldBoss, {.serverDecides = true, .crowded = true, .mayHideOthers = true, .chat = true, .ownDefeat = true}},
	{stArena,
	 {.refereed = false,
	  .ownDefeat = true,
	  .readySign = true,
	  .life = 3,
	  .sacredWeapons = Kind::none,
	  .hud = HudKind::duel}},
	{stTeamDungeon,
	 {.serverDecides = true,
	  .serverClearsAreas = true,
	  .chat = true,
	  .ghosts = true,
	  .ownDefeat = true,
	  .readySign = true}},
	{stGuardDungeon, {.general = true, .ownDefeat = true, .countlessWaves = true, .noPermanentDrops = true}},
	{stParkour, {.splitsLongFrames = true, .sacredWeapons = Kind::none, .hud = HudKind::parkour}},
	{stDemon, {.general = true, .ownDefeat = true, .noPermanentDrops = true}},
	{stTower, {.general = true, .noPermanentDrops = true}},
	{stPVP, {.serverDecides = true, .ownDefeat = true, .readySign = true, .hud = HudKind::duel}},
	{stGuildBoss, {.serverDecides = true, .crowded = true, .mayHideOthers = true, .chat = true}},
	{stTeam3V3,
	 {.serverDecides = true,
	  .ownDefeat = true,
	  .readySign = true,
	  .sacredWeapons = Kind::none,
	  .hud = HudKind::team3v3}},
	{stTrialDungeon, {.general = true, .ownDefeat = true, .readySign = true, .noPermanentDrops = true}},
	{stRing, {.ownDefeat = true, .readySign = true, .life = 5, .sacredWeapons = Kind::none, .hud = HudKind::duel}},
	{stGuildBattleQualify, {.serverDecides = true, .crowded = true, .sacredWeapons = Kind::none}},
	{stGuildBattleFinal,
	 {.serverDecides = true,
	  .ownDefeat = true,
	  .readySign = true,
	  .sacredWeapons = Kind::none,
	  .hud = HudKind::guildBattleFinal}},
	{stCampWar, {.ownDefeat = true, .noPermanentDrops = true, .life = 5, .sacredWeapons = Kind::none}},
	{stQiecuo, {.serverDecides = true, .ownDefeat = true, .readySign = true, .hud = HudKind::duel}},
	{stChild, {.sacredWeapons = Kind::none}},
	{stExpedition,
	 {.refereed = false,
	  .readySign = true,
	  .heroWatches = true,
	  .sacredWeapons = Kind::kept,
	  .hud = HudKind::expedition}},
	{stMirror, {.refereed = false, .readySign = true, .life = 3, .sacredWeapons = Kind::none, .hud = HudKind::duel}},
	{stTaiShou, {.refereed = false, .readySign = true, .sacredWeapons = Kind::none, .hud = HudKind::duel}},
	{stBasin, {.ownDefeat = true, .noPermanentDrops = true, .sacredWeapons = Kind::none}},
	{stAbyss, {.serverDecides = true, .serverClearsAreas = true, .ghosts = true, .ownDefeat = true, .readySign = true}},
	{stMarsSelection, {.serverDecides = true, .ownDefeat = true, .readySign = true, .life = 5, .hud = HudKind::duel}},
	{stMarsPromotion, {.serverDecides = true, .ownDefeat = true, .readySign = true, .life = 5, .hud = HudKind::duel}},
	{stCsMarsSelection, {.serverDecides = true, .ownDefeat = true, .readySign = true, .life = 5, .hud = HudKind::duel}},
	{stCsMarsPromotion, {.serverDecides = true, .ownDefeat = true, .readySign = true, .life = 5, .hud = HudKind::duel}},
	{stSavageAssault,
	 {.general = true,
	  .ownDefeat = true,
	  .readySign = true,
	  .ownWaves = true,
	  .noPermanentDrops = true,
	  .resetsHero = false}},
};
}

const SceneKind &sceneKind(int type)
{
	const auto it = std::find_if(std::begin(KINDS), std::end(KINDS), [&](auto &row) { return row.type == type; });
	// Either way the reference points into the static table, so callers may keep it.
	return it == std::end(KINDS) ? KINDS[0].kind : it->kind;
}
