#include "gameserver/Generals.h"
#include "gameserver/Kept.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "net/messages/pt_10.h"

namespace {
enum CreationResult : uint8_t { NAME_TAKEN = 1, TOO_MANY_ROLES = 4 };
constexpr size_t MOST_ROLES = 3;

void begin(Player &player, int level)
{
	player.newcomer = level == 1;
	if(player.newcomer)
		return;
	player.role.ga.lv = level;
	for(int general : {1, 2, 3})
		win(player, general, level, 2);
	growStrong(player);
}

const Kept newcomer("newcomer", [](Player &player, Chest &chest) { chest(player.newcomer); });

const Feature login([](GameServer &server) {
	server.answer<CCMD10000>([&server](Line &line, const CCMD10000 &asked) {
		line.account = asked.account;
		line.encipher(asked.account + server.keySuffix()); // the reply is already encrypted
		return SCMD10000{};
	});
	server.answer<CCMD10001>([&server](Line &line, const CCMD10001 &) {
		SCMD10001 list;
		for(const auto &player : server.rolesOf(line.account)) {
			const auto &role = player->role.ga;
			list.roles.push_back({.player_id = player->id,
								  .level = static_cast<int16_t>(role.lv),
								  .career = role.career,
								  .gender = role.gender,
								  .name = role.name});
		}
		return list;
	});
	server.answer<CCMD10002>([&server](Line &line, const CCMD10002 &asked) {
		if(server.player(asked.name))
			return SCMD10002{.ret = NAME_TAKEN};
		if(server.rolesOf(line.account).size() == MOST_ROLES)
			return SCMD10002{.ret = TOO_MANY_ROLES};
		const auto player = server.makeRole(line.account, asked.name, asked.career, asked.gender);
		begin(*player, server.firstLevel);
		return SCMD10002{.playerid = player->id};
	});
	server.answer<CCMD10003>([&server](Line &line, const CCMD10003 &asked) {
		for(const auto &player : server.rolesOf(line.account))
			if(player->id == asked.playerid)
				server.enter(line, player, asked.hide_others);
	});
	// The login of a connection for voice messages.
	server.answer<CCMD10010>([&server](Line &line, const CCMD10010 &asked) {
		char player[32];
		std::snprintf(player, sizeof player, "%.14g", static_cast<double>(asked.player_id.value()));
		line.encipher(player + server.keySuffix());
		line.speaker = asked.player_id;
	});
});
}

void GameServer::enter(Line &line, const std::shared_ptr<Player> &player, bool hidesOthers)
{
	left(line); // the client may have played another role before
	if(player->line) { // the role is online on another device
		player->push(SCMD10008{"您的账号已在另一台设备上登录。"});
		player->line->cut();
	}
	line.player = player;
	player->line = &line;
	player->hidesOthers = hidesOthers;
	player->push(player->role);
	for(auto &greeting : greetings)
		greeting(*player);
	if(player->newcomer)
		return enterScene(*player, FIRST_DUNGEON);
	enterScene(*player, TOWN, player->townX, player->townY);
}
