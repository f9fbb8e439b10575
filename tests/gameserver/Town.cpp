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
	server.answer<EnterScene>([](Player &player, const EnterScene &asked) {
		const SceneRow *row = table<SceneCfg>().get(asked.scene_id.value());
		if(row && sceneKind(row->sceneType).hud == HudKind::duel)
			enterScene(player, asked.scene_id, row->bornX, row->bornY); // from here, the player sees the opponent
		else
			enterScene(player, asked.scene_id);
	});
	server.answer<LeaveDungeon>([](Player &player, const LeaveDungeon &) { enterScene(player, TOWN); });
	server.answer<ReportWalkVelocity>([](Player &player, const ReportWalkVelocity &to) {
		if(Battle *battle = Battle::of(player))
			return battle->forwardAction(player, to,
										 WalkVelocityChanged{player.id, to.x, to.y, to.speed_x, to.speed_y});
		walk(player, to.x, to.y, to.speed_x, to.speed_y);
	});
	server.answer<ReportWalkStopped>([](Player &player, const ReportWalkStopped &at) {
		if(Battle *battle = Battle::of(player))
			return battle->forwardAction(player, at, WalkStopped{player.id, at.x, at.y});
		stop(player, at.x, at.y);
	});
	server.answer<SetOtherPlayersHidden>([](Player &player, const SetOtherPlayersHidden &asked) {
		if(Battle *battle = Battle::of(player))
			return OtherPlayersHidden{asked.hide_others, player.scene,
									  battle->setOtherPlayersHidden(player, asked.hide_others)};
		player.hidesOthers = asked.hide_others;
		return OtherPlayersHidden{asked.hide_others, player.scene, visiblePlayers(player)};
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
		SceneEntered{.scene = scene, .self = DATA_SCENE_SELF{x, y}, .roles = visiblePlayers(player), .mons = monsters});
	sendToOthersInScene(player, PlayerEnteredScene{makeSceneUser(player)});
}

void walk(Player &player, int16_t x, int16_t y, int16_t speedX, int16_t speedY)
{
	player.x = x;
	player.y = y;
	sendToOthersInScene(player, WalkVelocityChanged{player.id, x, y, speedX, speedY});
}

void stop(Player &player, int16_t x, int16_t y)
{
	player.x = x;
	player.y = y;
	sendToOthersInScene(player, WalkStopped{player.id, x, y});
}

void leaveScene(Player &player)
{
	if(Battle *battle = Battle::of(player))
		battle->leave(player);
	if(player.scene == TOWN) {
		player.townX = player.x;
		player.townY = player.y;
	}
	sendToOthersInScene(player, ObjectLeftScene{player.scene, player.id});
	player.scene = {};
}
