#include "gameserver/Town.h"
#include "config/tables/SceneCfg.h"
#include "core/Enums.h"
#include "gameserver/Battle.h"
#include "gameserver/Progress.h"
#include "scene/SceneKind.h"

namespace {
// Only towns are shared; in any other scene everybody is alone.
template <class Call> void forEachOtherInScene(const Player &player, Call call)
{
	if(!isTown(player.scene))
		return;
	for(const auto &[account, roles] : player.server.rolesByAccount())
		for(const auto &other : roles)
			if(other.get() != &player && other->scene == player.scene)
				call(*other);
}

template <ServerMessage M> void sendToOthersInScene(const Player &player, const M &message)
{
	forEachOtherInScene(player, [&](Player &other) {
		if(!other.hidesOthers)
			other.push(message);
	});
}

std::vector<DATA_SCENE_USER> visiblePlayers(const Player &player)
{
	std::vector<DATA_SCENE_USER> seen;
	if(!player.hidesOthers)
		forEachOtherInScene(player, [&](const Player &other) { seen.push_back(makeSceneUser(other)); });
	return seen;
}

const Feature town([](GameServer &server) {
	server.answer<CCMD12002>([](Player &player, const CCMD12002 &asked) {
		const SceneRow *row = table<SceneCfg>().get(asked.scene_id.value());
		if(row && sceneKind(row->sceneType).hud == HudKind::duel)
			enterScene(player, asked.scene_id, row->bornX, row->bornY); // from here, the player sees the opponent
		else
			enterScene(player, asked.scene_id);
	});
	server.answer<CCMD12005>([](Player &player, const CCMD12005 &) { enterScene(player, TOWN); });
	server.answer<CCMD12001>([](Player &player, const CCMD12001 &to) {
		if(Battle *battle = Battle::of(player))
			return battle->forwardAction(player, to, SCMD12001{player.id, to.x, to.y, to.speed_x, to.speed_y});
		walk(player, to.x, to.y, to.speed_x, to.speed_y);
	});
	server.answer<CCMD12008>([](Player &player, const CCMD12008 &at) {
		if(Battle *battle = Battle::of(player))
			return battle->forwardAction(player, at, SCMD12008{player.id, at.x, at.y});
		stop(player, at.x, at.y);
	});
	server.answer<CCMD12026>([](Player &player, const CCMD12026 &asked) {
		if(Battle *battle = Battle::of(player))
			return SCMD12026{asked.hide_others, player.scene, battle->setOtherPlayersHidden(player, asked.hide_others)};
		player.hidesOthers = asked.hide_others;
		return SCMD12026{asked.hide_others, player.scene, visiblePlayers(player)};
	});
});
}

DATA_SCENE_USER makeSceneUser(const Player &player)
{
	const auto &role = player.role.ga;
	return {.player_id = player.id,
			.name = role.name,
			.career = role.career,
			.gender = role.gender,
			.lv = static_cast<int16_t>(role.lv),
			.x = player.x,
			.y = player.y,
			.mount_id = role.mount_id,
			.wing_id = role.wing_id,
			.title_id = role.title_id,
			.jade_stone_suite_id = role.jade_stone_suite_id,
			.shining_weapon = role.shining_weapon,
			.vip = static_cast<uint8_t>(role.vip)};
}

bool isTown(ObjId scene)
{
	const SceneRow *row = table<SceneCfg>().get(scene.value());
	return scene == TOWN || (row && row->sceneType == SceneType::stTown);
}

void enterScene(Player &player, ObjId scene)
{
	enterScene(player, scene, BORN_X, BORN_Y);
}

void enterScene(Player &player, ObjId scene, int16_t x, int16_t y, const std::vector<DATA_SCENE_MON> &monsters)
{
	leaveScene(player);
	player.scene = scene;
	player.x = x;
	player.y = y;
	player.push(
		SCMD12002{.scene = scene, .self = DATA_SCENE_SELF{x, y}, .roles = visiblePlayers(player), .mons = monsters});
	sendToOthersInScene(player, SCMD12003{makeSceneUser(player)});
}

void walk(Player &player, int16_t x, int16_t y, int16_t speedX, int16_t speedY)
{
	player.x = x;
	player.y = y;
	sendToOthersInScene(player, SCMD12001{player.id, x, y, speedX, speedY});
}

void stop(Player &player, int16_t x, int16_t y)
{
	player.x = x;
	player.y = y;
	sendToOthersInScene(player, SCMD12008{player.id, x, y});
}

void leaveScene(Player &player)
{
	if(Battle *battle = Battle::of(player))
		battle->leave(player);
	if(player.scene == TOWN) {
		player.townX = player.x;
		player.townY = player.y;
	}
	sendToOthersInScene(player, SCMD12004{player.scene, player.id});
	player.scene = {};
}
