#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_11.h"
#include <set>

// Bots: players that no person controls. They appear as friends, as strangers and at the top of every ranking, and
// answer automatically.
const std::vector<std::shared_ptr<Player>> bots(GameServer &server);

DATA_FRIEND_INFO toPlayerCard(const Player &player);
std::shared_ptr<Player> findPlayerById(GameServer &server, ObjId playerId); // null if nobody has this id
std::vector<std::shared_ptr<Player>> humanPlayers(GameServer &server); // all players except bots, online or not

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

// A player's friends, with their requests and gifts.
struct Friendships {
	std::set<ObjId> friends, requests;
	std::set<std::string> savedFriends, savedRequests; // names saved before a restart, until they are converted to ids
	std::vector<DATA_PS_INFO> gifts; // stamina from friends that the player hasn't claimed yet
	bool rejectsRequests = false;
	bool hasFirstFriends = false; // the first friends were already added
	// What happened since the server started:
	bool hasBotGifts = false; // bots have sent their gifts
	bool hasSuggestions = false; // bots were suggested as friends
};
struct GiftsToday {
	std::set<ObjId> receivers; // friends who got a gift
	int remainingClaims = 10; // gifts that the player may still claim
};
const std::set<ObjId> &friendIds(Player &player);
void makeFriends(Player &one, Player &other);
void suggestBotsAsFriends(Player &player); // suggests bots that are online and aren't friends yet
