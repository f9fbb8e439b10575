/*
 * Supplies the players that others meet: a fixed cast of bots and lookups over the roles of all
 * accounts. bots() finds or creates the cast on each call, and offlineDays() later maps a bot's id
 * back to its table row. isOnline() and toPlayerCard() both build on that result.
 */
#include "gameserver/Company.h"
#include "core/Enums.h"
#include "gameserver/Guilds.h"
#include "gameserver/Passers.h"
#include "gameserver/Strength.h"

namespace {
constexpr int ONLINE = -1; // instead of the days since a bot was online

// clang-format off
constexpr struct {
	const char *name;
	int career, gender, level, attack, vip, offlineDays; // attack: from equipment; offlineDays: or ONLINE
} FIRST_BOTS[] = {
	{"燕小七", 2, 2, 45, 456, 7, ONLINE},
	{"南山樵", 3, 1, 41, 402, 2, ONLINE},
	{"白芷", 3, 2, 38, 331, 0, ONLINE},
	{"青衫客", 2, 1, 44, 442, 10, 0},
	{"沈青霜", 1, 2, 40, 360, 7, 3},
	{"红缨", 1, 2, 43, 436, 4, ONLINE},
	{"柳三更", 2, 1, 39, 320, 0, ONLINE},
	{"铁衣", 1, 1, 42, 416, 1, ONLINE},
	{"云中雁", 3, 1, 36, 302, 0, 1},
	{"阿灯", 2, 2, 40, 352, 3, ONLINE},
	{"醉书生", 3, 1, 41, 395, 5, ONLINE},
	{"锦娘", 3, 2, 37, 319, 0, 2},
};
// clang-format on

int offlineDays(const Player &player)
{
	if(isHuman(player))
		return player.line ? ONLINE : 0;
	// Reverses the numbering in bots(): FIRST_BOT_ID + FRIEND_BOTS + 4 gives row 4, which is 3
	// days offline.
	const int64_t botNumber = player.id.value() - GameServer::FIRST_BOT_ID - GameServer::FRIEND_BOTS;
	return botNumber < std::ssize(FIRST_BOTS) ? FIRST_BOTS[botNumber].offlineDays : ONLINE;
}
}

// Keeps the order of FIRST_BOTS. The chat stores its voice recordings with the first bot, so that
// row must stay first.
const std::vector<std::shared_ptr<Player>> bots(GameServer &server)
{
	std::vector<std::shared_ptr<Player>> players;
	for(auto &bot : FIRST_BOTS) {
		// Level, VIP and attack are set only on creation, so editing them in the table doesn't
		// change a bot that already exists.
		auto player = server.findPlayerByName(bot.name);
		if(!player) {
			// Each earlier row has added one player, so the size equals the row's index. New rows
			// belong at the end, or the numbers of later bots shift.
			const int number = GameServer::FRIEND_BOTS + players.size();
			player = server.createBot(number, Passers::ACCOUNT, bot.name, bot.career, bot.gender);
			player->role.ga.lv = bot.level;
			player->role.ga.vip = bot.vip;
			setAttributesFrom(*player, "equip", {{BattleAttribute::total_attack, bot.attack}});
		}
		players.push_back(player);
	}
	return players;
}

std::shared_ptr<Player> findPlayerById(GameServer &server, ObjId playerId)
{
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles)
			if(player->id == playerId)
				return player;
	return nullptr;
}

std::vector<std::shared_ptr<Player>> humanPlayers(GameServer &server)
{
	std::vector<std::shared_ptr<Player>> players;
	for(auto &[account, roles] : server.rolesByAccount())
		if(account != Passers::ACCOUNT && account != Guild::ACCOUNT)
			players.insert(players.end(), roles.begin(), roles.end());
	return players;
}

bool isOnline(const Player &player)
{
	return offlineDays(player) == ONLINE;
}

DATA_FRIEND_INFO toPlayerCard(const Player &player)
{
	const auto &role = player.role.ga;
	// ONLINE is -1 and becomes 0 days here, so only online_flag tells it from a player who left
	// today.
	return {.player_id = player.id,
			.name = role.name,
			.career = role.career,
			.gender = role.gender,
			.lv = static_cast<uint8_t>(role.lv),
			.vip = static_cast<uint8_t>(role.vip),
			.power = player.role.ba.power,
			.online_flag = isOnline(player),
			.offline_days = std::max(offlineDays(player), 0)};
}
