#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_11.h"
#include <set>

// People whom nobody plays: friends, strangers, and the best of every ranking. They answer by themselves.
const std::vector<std::shared_ptr<Player>> company(GameServer &server);

DATA_FRIEND_INFO cardOf(const Player &player);
std::shared_ptr<Player> playerOf(GameServer &server, ObjId id); // null for none
std::vector<std::shared_ptr<Player>> whoPlay(GameServer &server); // also those who are away just now

// What the chat shows of it.
template <class Line> Line spoken(const Player &by, const std::string &content)
{
	const auto card = cardOf(by);
	return {.player_id = card.player_id,
			.vip = card.vip,
			.name = card.name,
			.career = card.career,
			.gender = card.gender,
			.lv = card.lv,
			.content = content};
}

// What a role has with others.
struct Friendships {
	std::set<ObjId> friends, asking;
	std::set<std::string> before, askedBefore; // those of another day, until he looks for them
	std::vector<DATA_PS_INFO> gifts; // of stamina
	bool rejects = false;
	bool known = false; // he has had his first friends
	bool met = false; // he has come this evening
};
struct GiftsToday {
	std::set<ObjId> given; // to whom
	int takes = 10; // that are left
};
const std::set<ObjId> &friendsOf(Player &player);
void befriend(Player &one, Player &other);
void recommend(Player &player); // strangers of the company
