/*
 * Takes a client from login to a place in the game. The login stores the account on the line and
 * starts encryption; later requests list, create or enter roles of that stored account, so the
 * login has to come first. The `newcomer` flag, set when a role is created, decides at each entry
 * whether the player starts in the first dungeon or in town.
 */
#include "gameserver/Generals.h"
#include "gameserver/Kept.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "net/messages/pt_10.h"

// The login, and the roles of an account.
namespace {
AccountHeroes makeRoleList(const std::vector<std::shared_ptr<Player>> &players)
{
	AccountHeroes list;
	for(const auto &player : players) {
		const auto &role = player->role.ga;
		list.roles.push_back({.player_id = player->id,
							  .level = static_cast<int16_t>(role.lv),
							  .career = role.career,
							  .gender = role.gender,
							  .name = role.name});
	}
	return list;
}

// At level 1 the role stays as it was created. At level 30, say, it gets three generals of level
// 30 with two stars each, and the attributes are recalculated last to include them.
void initNewRole(Player &player, int level)
{
	player.newcomer = level == 1;
	if(player.newcomer)
		return;

	constexpr int STARS = 2;
	player.role.ga.lv = level;
	for(const int generalId : {1, 2, 3})
		giveGeneral(player, generalId, level, STARS);
	recalculateAttributes(player);
}

HeroCreated createHero(GameServer &server, const std::string &account, const CreateHero &request)
{
	enum Refusal : uint8_t { NAME_TAKEN = 1, TOO_MANY_ROLES = 4 };
	constexpr size_t MAX_ROLES = 3;

	if(server.findPlayerByName(request.name))
		return {NAME_TAKEN};
	if(server.rolesInAccount(account).size() >= MAX_ROLES)
		return {TOO_MANY_ROLES};
	const auto player = server.createRole(account, request.name, request.career, request.gender);
	initNewRole(*player, server.newRoleLevel);
	return {0, player->id};
}

// Connections for voice messages have a login of their own, and use the player's id in place of the account. Client and
// server write the id with at most 14 significant digits, so the key of a longer id contains an exponent.
void logInToVoiceChat(GameServer &server, Line &line, const LogInToVoiceChat &request)
{
	char playerId[32];
	// For example, 12345678901234567 becomes "1.2345678901235e+16".
	std::snprintf(playerId, sizeof playerId, "%.14g", static_cast<double>(request.player_id.value()));
	line.startEncryption(playerId + server.encryptionKeySuffix());
	line.voicePlayerId = request.player_id;
}

const Kept newcomer("newcomer", [](Player &player, Archive &archive) { archive(player.newcomer); });

const Feature login([](GameServer &server) {
	server.answer<LogIn>([&server](Line &line, const LogIn &request) {
		line.account = request.account;
		line.startEncryption(request.account + server.encryptionKeySuffix()); // the reply is already encrypted
		return LoggedIn{};
	});
	server.answer<RequestAccountHeroes>([&server](Line &line, const RequestAccountHeroes &) {
		return makeRoleList(server.rolesInAccount(line.account));
	});
	server.answer<CreateHero>(
		[&server](Line &line, const CreateHero &request) { return createHero(server, line.account, request); });
	server.answer<EnterGame>([&server](Line &line, const EnterGame &request) {
		// Searching only this account's roles means that the id of anyone else's role matches
		// nothing, and the request has no effect.
		for(const auto &player : server.rolesInAccount(line.account))
			if(player->id == request.playerid)
				server.enterGame(line, player, request.hide_others);
	});
	server.answer<LogInToVoiceChat>(
		[&server](Line &line, const LogInToVoiceChat &request) { logInToVoiceChat(server, line, request); });
});
}

void GameServer::enterGame(Line &line, const std::shared_ptr<Player> &player, bool hidesOthers)
{
	// Has to precede the check for another device. A client that enters its current role again
	// would otherwise find its own line in `player->line` and be disconnected.
	takeOffline(line); // the role that this client played before, if any
	const bool isOnOtherDevice = player->line != nullptr;
	if(isOnOtherDevice) {
		player->push(GameRestartForced{"您的账号已在另一台设备上登录。"});
		player->line->disconnect();
	}

	line.player = player;
	player->line = &line;
	player->hidesOthers = hidesOthers;
	player->push(player->role);
	// By now `player->line` is the new connection and the role has been pushed, but the scene
	// isn't entered yet.
	for(auto &callback : entryCallbacks)
		callback(*player);

	if(player->newcomer)
		enterScene(*player, FIRST_DUNGEON);
	else
		enterScene(*player, TOWN, player->townX, player->townY);
}
