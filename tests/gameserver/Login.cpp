#include "gameserver/Generals.h"
#include "gameserver/Kept.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "net/messages/pt_10.h"

namespace {
enum CreationResult : uint8_t { NAME_TAKEN = 1, TOO_MANY_ROLES = 4 };
constexpr size_t MAX_ROLES = 3;

void initNewRole(Player &player, int level)
{
	player.newcomer = level == 1;
	if(player.newcomer)
		return;
	player.role.ga.lv = level;
	for(int general : {1, 2, 3})
		giveGeneral(player, general, level, 2);
	recalculateAttributes(player);
}

const Kept newcomer("newcomer", [](Player &player, Archive &chest) { chest(player.newcomer); });

const Feature login([](GameServer &server) {
	server.answer<LogIn>([&server](Line &line, const LogIn &asked) {
		line.account = asked.account;
		line.startEncryption(asked.account + server.encryptionKeySuffix()); // the reply is already encrypted
		return LoggedIn{};
	});
	server.answer<RequestAccountHeroes>([&server](Line &line, const RequestAccountHeroes &) {
		AccountHeroes list;
		for(const auto &player : server.rolesInAccount(line.account)) {
			const auto &role = player->role.ga;
			list.roles.push_back({.player_id = player->id,
								  .level = static_cast<int16_t>(role.lv),
								  .career = role.career,
								  .gender = role.gender,
								  .name = role.name});
		}
		return list;
	});
	server.answer<CreateHero>([&server](Line &line, const CreateHero &asked) {
		if(server.findPlayerByName(asked.name))
			return HeroCreated{.ret = NAME_TAKEN};
		if(server.rolesInAccount(line.account).size() == MAX_ROLES)
			return HeroCreated{.ret = TOO_MANY_ROLES};
		const auto player = server.createRole(line.account, asked.name, asked.career, asked.gender);
		initNewRole(*player, server.newRoleLevel);
		return HeroCreated{.playerid = player->id};
	});
	server.answer<EnterGame>([&server](Line &line, const EnterGame &asked) {
		for(const auto &player : server.rolesInAccount(line.account))
			if(player->id == asked.playerid)
				server.enterGame(line, player, asked.hide_others);
	});
	// The login of a connection for voice messages.
	server.answer<LogInToVoiceChat>([&server](Line &line, const LogInToVoiceChat &asked) {
		char player[32];
		std::snprintf(player, sizeof player, "%.14g", static_cast<double>(asked.player_id.value()));
		line.startEncryption(player + server.encryptionKeySuffix());
		line.voicePlayerId = asked.player_id;
	});
});
}

void GameServer::enterGame(Line &line, const std::shared_ptr<Player> &player, bool hidesOthers)
{
	onDisconnected(line); // removes the role that this client played before, if any
	if(player->line) { // the role is online on another device
		player->push(GameRestartForced{"您的账号已在另一台设备上登录。"});
		player->line->disconnect();
	}
	line.player = player;
	player->line = &line;
	player->hidesOthers = hidesOthers;
	player->push(player->role);
	for(auto &greeting : entryCallbacks)
		greeting(*player);
	if(player->newcomer)
		return enterScene(*player, FIRST_DUNGEON);
	enterScene(*player, TOWN, player->townX, player->townY);
}
