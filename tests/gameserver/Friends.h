#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_11.h"
#include <set>

// A player's friends, with their requests and gifts.
struct Friendships {
	std::set<ObjId> friends, requests;
	// Stamina from friends that the player hasn't claimed yet. `send_time` is the day. Together with the sender it
	// identifies the gift.
	std::vector<DATA_PS_INFO> gifts;
	bool rejectsRequests = false;
	bool hasFirstFriends = false; // the first friends were already added
};

// On the first access, bots become friends of a new player.
Friendships &friendshipsOf(Player &player);
const std::set<ObjId> &friendIds(Player &player);
void restoreFriends(GameServer &server); // call this after loading the roles

void makeFriends(Player &one, Player &other);
void suggestBotsAsFriends(Player &player); // suggests bots that are online and aren't friends yet

void sendClaimableStamina(Player &player); // the stamina that the player can still get from friends' gifts today
