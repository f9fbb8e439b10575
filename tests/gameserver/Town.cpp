/*
 * Moves players between scenes and keeps those in the same town informed about each other. Every
 * change of scene goes through leaveScene and then enterScene, which tell the old and the new
 * neighbours. Player::scene decides who the neighbours are, so it has to be right whenever a
 * message goes out. Walking is passed to the Battle if the player is in one, and to the others in
 * the town otherwise.
 */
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
	// Goes through the roles of all accounts on the server and skips the player by address.
	for(const auto &[account, roles] : player.server.rolesByAccount())
		for(const auto &other : roles)
			if(other.get() != &player && other->scene == player.scene)
				call(*other);
}

template <ServerMessage M> void sendToOthersInScene(const Player &player, const M &message)
{
	forEachOtherInScene(player, [&](Player &other) {
		// The recipient's setting counts, not the sender's: someone who hides others is still seen
		// by them.
		if(!other.hidesOthers)
			other.push(message);
	});
}

std::vector<DATA_SCENE_USER> visiblePlayers(const Player &player)
{
	std::vector<DATA_SCENE_USER> players;
	if(!player.hidesOthers)
		forEachOtherInScene(player, [&](const Player &other) { players.push_back(makeSceneUser(other)); });
	return players;
}

void enterRequestedScene(Player &player, const EnterScene &request)
{
	// An unknown scene has no row and is treated like one that isn't a duel, with the default
	// position.
	const SceneRow *row = table<SceneCfg>().get(request.scene_id.value());
	const bool isDuel = row && sceneKind(row->sceneType).hud == HudKind::duel;
	if(isDuel)
		enterScene(player, request.scene_id, row->bornX, row->bornY); // from here, the player sees the opponent
	else
		enterScene(player, request.scene_id);
}

void changeWalkVelocity(Player &player, const ReportWalkVelocity &request)
{
	// The battle gets both the request and the message made from it.
	if(Battle *battle = Battle::of(player))
		battle->forwardAction(player, request,
							  WalkVelocityChanged{player.id, request.x, request.y, request.speed_x, request.speed_y});
	else
		walk(player, request.x, request.y, request.speed_x, request.speed_y);
}

void stopWalking(Player &player, const ReportWalkStopped &request)
{
	if(Battle *battle = Battle::of(player))
		battle->forwardAction(player, request, WalkStopped{player.id, request.x, request.y});
	else
		stop(player, request.x, request.y);
}

OtherPlayersHidden setOtherPlayersHidden(Player &player, const SetOtherPlayersHidden &request)
{
	OtherPlayersHidden reply{request.hide_others, player.scene};
	if(Battle *battle = Battle::of(player))
		reply.roles = battle->setOtherPlayersHidden(player, request.hide_others);
	else {
		// Has to be set before visiblePlayers reads it. Hiding thus returns an empty list, and
		// showing returns everybody present, which makes up for the messages skipped in the
		// meantime.
		player.hidesOthers = request.hide_others;
		reply.roles = visiblePlayers(player);
	}
	return reply;
}

const Feature town([](GameServer &server) {
	server.answer<EnterScene>(enterRequestedScene);
	// Leads to the main town at its default position, wherever the player came from.
	server.answer<LeaveDungeon>([](Player &player, const LeaveDungeon &) { enterScene(player, TOWN); });
	server.answer<ReportWalkVelocity>(changeWalkVelocity);
	server.answer<ReportWalkStopped>(stopWalking);
	server.answer<SetOtherPlayersHidden>(setOtherPlayersHidden);
});
}

// Leaves battle_attr unset; a caller who needs it for a fight fills it in, as TeamRun::addBot
// does.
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
	// TOWN counts as a town even without a row in the table.
	return scene == TOWN || (row && row->sceneType == SceneType::stTown);
}

void enterScene(Player &player, ObjId scene)
{
	enterScene(player, scene, BORN_X, BORN_Y);
}

void enterScene(Player &player, ObjId scene, int16_t x, int16_t y, const std::vector<DATA_SCENE_MON> &monsters)
{
	// Must come first, because it still needs the old scene and position.
	leaveScene(player);
	player.scene = scene;
	player.x = x;
	player.y = y;
	// The new scene and position are already stored here, since visiblePlayers and makeSceneUser
	// read them from the player.
	player.push(
		SceneEntered{.scene = scene, .self = DATA_SCENE_SELF{x, y}, .roles = visiblePlayers(player), .mons = monsters});
	sendToOthersInScene(player, PlayerEnteredScene{makeSceneUser(player)});
}

// The position is the one the client reports. The speed is only passed on, so the stored position
// stays the same until the next report.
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
	// Only the main town's position is remembered, not that of other towns.
	if(player.scene == TOWN) {
		player.townX = player.x;
		player.townY = player.y;
	}
	// Has to be sent before the scene is cleared, because the recipients are found through
	// player.scene.
	sendToOthersInScene(player, ObjectLeftScene{player.scene, player.id});
	player.scene = {};
}
