#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_11.h"
#include <set>

// Bots: players that no person controls. They appear as friends, as strangers and at the top of every ranking, and
// answer automatically.
const std::vector<std::shared_ptr<Player>> company(GameServer &server);

DATA_FRIEND_INFO toPlayerCard(const Player &player);
std::shared_ptr<Player> playerOf(GameServer &server, ObjId id); // null if nobody has this id
std::vector<std::shared_ptr<Player>> whoPlay(GameServer &server); // all players except bots, online or not

// Creates a chat message with the data of its speaker.
template <class Line> Line spoken(const Player &by, const std::string &content)
{
	const auto card = toPlayerCard(by);
	return {.player_id = card.player_id,
			.vip = card.vip,
			.name = card.name,
			.career = card.career,
			.gender = card.gender,
			.lv = card.lv,
			.content = content};
}

// A player's friends, with their requests and gifts.
struct Friendships {
	std::set<ObjId> friends, asking;
	std::set<std::string> before, askedBefore; // names saved before a restart, until they are converted to ids
	std::vector<DATA_PS_INFO> gifts; // stamina from friends that the player hasn't claimed yet
	bool rejects = false;
	bool known = false; // the first friends were already added
	bool met = false; // bots have sent their gifts since the server started
};
struct GiftsToday {
	std::set<ObjId> given; // friends who got a gift
	int takes = 10; // gifts that the player may still take
};
const std::set<ObjId> &friendsOf(Player &player);
void befriend(Player &one, Player &other);
void recommend(Player &player); // suggests bots that aren't friends yet
