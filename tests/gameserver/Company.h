#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_11.h"

// Bots: players that no person controls. They appear as friends, as strangers and at the top of every ranking, and
// answer automatically.
const std::vector<std::shared_ptr<Player>> bots(GameServer &server);

std::shared_ptr<Player> findPlayerById(GameServer &server, ObjId playerId); // null if nobody has this id
std::vector<std::shared_ptr<Player>> humanPlayers(GameServer &server); // all players except bots, online or not
bool isOnline(const Player &player); // some bots are always offline
DATA_FRIEND_INFO toPlayerCard(const Player &player);

// Creates a chat message with the data of its speaker.
template <class Message> Message makeChatMessage(const Player &speaker, const std::string &content)
{
	const auto info = toPlayerCard(speaker);
	return {.player_id = info.player_id,
			.vip = info.vip,
			.name = info.name,
			.career = info.career,
			.gender = info.gender,
			.lv = info.lv,
			.content = content};
}
