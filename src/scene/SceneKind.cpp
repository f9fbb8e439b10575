#include "scene/SceneKind.h"
#include <algorithm>

namespace {
using enum SceneType::Value;
using Kind = SceneKind;

constexpr struct {
	SceneType::Value type;
	SceneKind kind;
} KINDS[] = {
	{stSimulator, {.sacredWeapons = Kind::none}},
	{stTown, {.sacredWeapons = Kind::none}},
	{stCopy, {.readySign = true, .fresh = Kind::firstMap}},
	{stWorldBoss, {.serverDecides = true}},
	{stArena, {.readySign = true, .life = 3, .sacredWeapons = Kind::none, .hud = HudKind::arena}},
	{stTeamDungeon, {.serverDecides = true, .readySign = true, .fresh = Kind::firstMap}},
	{stGuardDungeon, {}},
	{stParkour, {.sacredWeapons = Kind::none}},
	{stDemon, {}},
	{stTower, {}},
	{stPVP, {.serverDecides = true, .readySign = true, .hud = HudKind::pvp}},
	{stGuildBoss, {.serverDecides = true}},
	{stTeam3V3, {.serverDecides = true, .readySign = true, .sacredWeapons = Kind::none, .hud = HudKind::team3v3}},
	{stTrialDungeon, {.readySign = true}},
	{stRing, {.readySign = true, .life = 5, .sacredWeapons = Kind::none, .hud = HudKind::ring}},
	{stGuildBattleQualify, {.serverDecides = true, .sacredWeapons = Kind::none}},
	{stGuildBattleFinal, {.serverDecides = true, .sacredWeapons = Kind::none, .hud = HudKind::guildBattleFinal}},
	{stCampWar, {.life = 5, .sacredWeapons = Kind::none}},
	{stQiecuo, {.serverDecides = true, .readySign = true, .hud = HudKind::qiecuo}},
	{stChild, {.sacredWeapons = Kind::none}},
	{stExpedition, {.readySign = true, .watches = true, .sacredWeapons = Kind::kept, .hud = HudKind::expedition}},
	{stMirror, {.life = 3, .sacredWeapons = Kind::none, .hud = HudKind::mirror}},
	{stTaiShou, {.sacredWeapons = Kind::none, .hud = HudKind::taishou}},
	{stBasin, {.sacredWeapons = Kind::none}},
	{stAbyss, {.serverDecides = true, .readySign = true}},
	{stMarsSelection, {.serverDecides = true, .readySign = true, .hud = HudKind::mars}},
	{stMarsPromotion, {.serverDecides = true, .readySign = true, .hud = HudKind::mars}},
	{stCsMarsSelection, {.serverDecides = true, .readySign = true, .hud = HudKind::mars}},
	{stCsMarsPromotion, {.serverDecides = true, .readySign = true, .hud = HudKind::mars}},
	{stSavageAssault, {.ownWaves = true, .fresh = Kind::never}},
};
}

const SceneKind &sceneKind(int type)
{
	const auto it = std::find_if(std::begin(KINDS), std::end(KINDS), [&](auto &row) { return row.type == type; });
	return it == std::end(KINDS) ? KINDS[0].kind : it->kind;
}
