/*
 * Manages friend lists, friend requests and private messages between players. A friendship is
 * stored on both sides, so makeFriends() and endFriendship() change the data of both players. Most
 * code reaches this data through friendshipsOf(), which also supplies a new player's first
 * friends. Saving turns ids into names, and loading takes two stages: the names are read with each
 * role, and restoreFriends() turns them back into ids once all roles exist.
 */
#include "gameserver/Friends.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Passers.h"
#include "gameserver/Town.h"

// Friends and private messages. The other player may be a bot.
namespace {
constexpr int FIRST_FRIENDS = 5, FIRST_REQUESTS = 2; // bots that are friends from the beginning, or want to be

// Bots 0 to 4 become friends, and bots 5 and 6 leave a request. The bots are taken by index, so at
// least seven must exist.
void addFirstFriends(Player &player, Friendships &friendships)
{
	const auto allBots = bots(player.server);
	for(int i = 0; i < FIRST_FRIENDS; i++)
		makeFriends(player, *allBots[i]);
	for(int i = FIRST_FRIENDS; i < FIRST_FRIENDS + FIRST_REQUESTS; i++)
		if(!friendships.friends.contains(allBots[i]->id))
			friendships.requests.insert(allBots[i]->id);
}

std::vector<DATA_FRIEND_INFO> toPlayerCards(Player &player, const std::set<ObjId> &ids)
{
	// Ids that no longer belong to a player are left out, so there may be fewer cards than ids.
	std::vector<DATA_FRIEND_INFO> cards;
	for(const ObjId id : ids)
		if(const auto other = findPlayerById(player.server, id))
			cards.push_back(toPlayerCard(*other));
	return cards;
}

// Returns 0, or the reason why the request wasn't sent. Bots who are online accept at once.
uint8_t requestFriendship(Player &player, const std::string &name)
{
	enum Refusal : uint8_t { UNKNOWN_PLAYER = 1, ALREADY_FRIENDS = 3, REJECTS_REQUESTS = 5 };

	const auto other = player.server.findPlayerByName(name);
	// The player's own name is refused like an unknown one.
	if(!other || other.get() == &player)
		return UNKNOWN_PLAYER;
	if(friendshipsOf(player).friends.contains(other->id))
		return ALREADY_FRIENDS;
	if(friendshipsOf(*other).rejectsRequests)
		return REJECTS_REQUESTS;

	// A human has to answer, so the request is stored. Since requests are a set, asking again
	// stores nothing new but notifies the other player once more.
	if(isHuman(*other)) {
		friendshipsOf(*other).requests.insert(player.id);
		other->push(FriendRequestReceived{toPlayerCard(player)});
	} else if(isOnline(*other)) {
		makeFriends(player, *other);
		player.push(InviteeAnsweredFriendRequest{other->id, 1, toPlayerCard(*other)});
	}
	// A request to a bot that is offline also ends here, without being stored.
	return 0;
}

FriendRequestsSent requestFriendships(Player &player, const SendFriendRequests &request)
{
	FriendRequestsSent reply;
	for(auto &name : request.player_name)
		reply.ret_info.push_back({requestFriendship(player, name), name});
	return reply;
}

// Returns false if there is no such request any more.
bool settleFriendRequest(Player &player, ObjId inviterId, bool accepts)
{
	const auto inviter = findPlayerById(player.server, inviterId);
	// The request is erased only if the inviter still exists. Because erase() must find it, a
	// client can't make friends with someone who never asked.
	if(!inviter || !friendshipsOf(player).requests.erase(inviterId))
		return false;
	// The request is already gone at this point, so makeFriends() doesn't send this player the
	// list of open requests again for it.
	if(accepts)
		makeFriends(player, *inviter);
	inviter->push(InviteeAnsweredFriendRequest{player.id, accepts, toPlayerCard(player)});
	return true;
}

FriendRequestAnswered answerFriendRequest(Player &player, const AnswerFriendRequest &request)
{
	enum Refusal : uint8_t { NO_SUCH_REQUEST = 1, ALREADY_FRIENDS = 4 };

	if(settleFriendRequest(player, request.inviter, request.response))
		return {request.inviter, 0};
	// The request may be missing because the friendship came about in another way. If two players
	// invite each other and one accepts, makeFriends() removes the other request too, and a late
	// answer to it gets ALREADY_FRIENDS.
	const bool areFriends = friendshipsOf(player).friends.contains(request.inviter);
	return {request.inviter, areFriends ? ALREADY_FRIENDS : NO_SUCH_REQUEST};
}

void acceptAllFriendRequests(Player &player)
{
	const std::set<ObjId> inviters = friendshipsOf(player).requests; // a copy, because each answer removes a request
	for(const ObjId inviter : inviters)
		settleFriendRequest(player, inviter, true);
}

FriendList makeFriendList(Player &player)
{
	const auto &friendships = friendshipsOf(player);
	return {.friends = toPlayerCards(player, friendships.friends), .auto_reject = friendships.rejectsRequests};
}

NearbyPlayers makeNearbyList(Player &player)
{
	NearbyPlayers reply;
	for(auto &[account, roles] : player.server.rolesByAccount())
		for(auto &other : roles) {
			// Nearby means being in any town, not in the same one as the player. The roles of the
			// Passers account count wherever they are.
			const bool isNearby = isTown(other->scene) || account == Passers::ACCOUNT;
			if(other.get() == &player || !isNearby)
				continue;
			const auto card = toPlayerCard(*other);
			reply.player_list.push_back({.player_id = card.player_id,
										 .name = card.name,
										 .career = card.career,
										 .gender = card.gender,
										 .lv = card.lv,
										 .vip = card.vip,
										 .power = card.power,
										 .is_friend = friendshipsOf(player).friends.contains(card.player_id)});
		}
	return reply;
}

// Bots answer each message.
void sendPrivateMessage(Player &player, const SendPrivateChat &request)
{
	enum Refusal : uint8_t { NOT_ONLINE = 1 };

	const auto receiver = findPlayerById(player.server, request.friend_id);
	// A message to a player who is offline is dropped, not kept for later.
	if(!receiver || !isOnline(*receiver))
		return player.push(PrivateChatSent{NOT_ONLINE, request.friend_id});

	// The confirmation is pushed here instead of being returned, so that it goes out before a
	// bot's answer.
	player.push(PrivateChatSent{0, request.friend_id});
	receiver->push(PrivateChat{request.message, toPlayerCard(player)});
	if(!isHuman(*receiver))
		player.push(PrivateChat{"好，老地方见。#02#", toPlayerCard(*receiver)});
}

// Returns false if they weren't friends.
bool removeFriend(Player &player, ObjId friendId)
{
	// Changes only this player's side, so endFriendship() calls it once for each of the two.
	auto &friendships = friendshipsOf(player);
	// Remove the former friend's gifts, because the client wouldn't list them.
	const size_t removedGifts =
		std::erase_if(friendships.gifts, [&](auto &gift) { return gift.sender_id == friendId; });
	// The claimable amount depends on the number of gifts. With enough claims left, going from
	// three gifts to two lowers it from 15 to 10.
	if(removedGifts > 0)
		sendClaimableStamina(player);
	return friendships.friends.erase(friendId) > 0;
}

FriendDeleted endFriendship(Player &player, const DeleteFriend &request)
{
	enum Refusal : uint8_t { NOT_A_FRIEND = 1 };

	// If the other player no longer exists, the entry on this player's own side is still removed
	// below, and that side alone decides the reply.
	if(const auto other = findPlayerById(player.server, request.friend_id))
		removeFriend(*other, player.id);
	const bool wasFriend = removeFriend(player, request.friend_id);
	if(!wasFriend)
		return {NOT_A_FRIEND, request.friend_id};
	return {0, request.friend_id};
}

// ---------------------------------------------------------------- data that survives a restart

// The role file contains names, because bots haven't always had fixed ids.
struct FriendNames {
	std::set<std::string> friends, requests;
};

std::set<std::string> findNames(GameServer &server, const std::set<ObjId> &ids)
{
	// Ids without a player yield no name, so such friends disappear from the role file at the next
	// save.
	std::set<std::string> names;
	for(const ObjId id : ids)
		if(const auto player = findPlayerById(server, id))
			names.insert(player->role.ga.name);
	return names;
}

std::set<ObjId> findIds(GameServer &server, const std::set<std::string> &names)
{
	std::set<ObjId> ids;
	for(auto &name : names)
		if(const auto player = server.findPlayerByName(name))
			ids.insert(player->id);
	return ids;
}

const Kept keptFriendships("friends", [](Player &player, Archive &archive) {
	// The data is accessed directly, because friendshipsOf() might add the first friends and so
	// change what is being saved.
	auto &friendships = player.data<Friendships>();
	FriendNames names{findNames(player.server, friendships.friends), findNames(player.server, friendships.requests)};
	// hasFirstFriends is kept as well. Otherwise bots that the player has removed would be friends
	// again after a restart.
	archive(names.friends, friendships.rejectsRequests, names.requests, friendships.hasFirstFriends, friendships.gifts);
	if(archive.isRestoring())
		player.data<FriendNames>() = names; // until restoreFriends() is called, since not all roles are loaded yet
});

const Feature friendship([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		constexpr int MIN_LEVEL = 5;
		struct Suggestions {
			bool wereSent = false; // since the server has started
		};
		// The local type gives this flag its own place in the player's data. A player below level
		// 5 leaves it unset and can still get suggestions at a later login.
		bool &wereSent = player.data<Suggestions>().wereSent;
		if(player.role.ga.lv < MIN_LEVEL || wereSent)
			return;
		wereSent = true;
		suggestBotsAsFriends(player);
	});
	server.answer<RequestFriends>([](Player &player, const RequestFriends &) {
		player.push(PendingFriendRequests{toPlayerCards(player, friendshipsOf(player).requests)});
		return makeFriendList(player);
	});
	server.answer<SendFriendRequest>([](Player &player, const SendFriendRequest &request) {
		return FriendRequestSent{requestFriendship(player, request.player_name), request.player_name};
	});
	server.answer<SendFriendRequests>(requestFriendships);
	server.answer<AnswerFriendRequest>(answerFriendRequest);
	server.answer<AcceptAllFriendRequests>([](Player &player, const AcceptAllFriendRequests &) {
		acceptAllFriendRequests(player);
		return AllFriendRequestsAccepted{};
	});
	server.answer<SetFriendAutoDecline>([](Player &player, const SetFriendAutoDecline &request) {
		// Affects new requests only; those already waiting stay open.
		friendshipsOf(player).rejectsRequests = request.auto_reject;
		return FriendAutoDeclineSet{};
	});
	server.answer<DeleteFriend>(endFriendship);
	server.answer<SendPrivateChat>(sendPrivateMessage);
	server.answer<RequestNearbyPlayers>(
		[](Player &player, const RequestNearbyPlayers &) { return makeNearbyList(player); });
});
}

Friendships &friendshipsOf(Player &player)
{
	auto &friendships = player.data<Friendships>();
	// Bots have no line and so get no first friends. A human gets them at the first access while
	// connected.
	const bool isNewPlayer = player.line && !friendships.hasFirstFriends;
	if(isNewPlayer) {
		// Must be set before the call, because addFirstFriends() reaches this function again
		// through makeFriends() and would otherwise recurse without end.
		friendships.hasFirstFriends = true;
		addFirstFriends(player, friendships);
	}
	return friendships;
}

// Call this after all roles are loaded, since names are looked up among the existing players. It
// must also come before the first save, which writes the ids found here and not the names still
// waiting.
void restoreFriends(GameServer &server)
{
	// Create the bots, which may be among the friends.
	bots(server);
	guilds(server);
	for(auto &player : humanPlayers(server)) {
		// Taking the names out means that a second call adds nothing, so friends who were removed
		// in the meantime don't return.
		const FriendNames names = std::exchange(player->data<FriendNames>(), {});
		auto &friendships = player->data<Friendships>();
		friendships.friends.merge(findIds(server, names.friends));
		friendships.requests.merge(findIds(server, names.requests));
	}
}

const std::set<ObjId> &friendIds(Player &player)
{
	// This is the live set, not a copy. Callers that add or remove friends while looping over it
	// need their own copy.
	return friendshipsOf(player).friends;
}

void makeFriends(Player &one, Player &other)
{
	const auto addFriend = [](Player &player, const Player &newFriend) {
		auto &friendships = friendshipsOf(player);
		friendships.friends.insert(newFriend.id);
		// The players are friends now, so an open request needs no answer.
		if(friendships.requests.erase(newFriend.id))
			player.push(PendingFriendRequests{toPlayerCards(player, friendships.requests)});
	};
	// Both directions are needed, as each player's list is read on its own. Repeating the call for
	// existing friends does no harm, because the ids are in sets.
	addFriend(one, other);
	addFriend(other, one);
}

void suggestBotsAsFriends(Player &player)
{
	constexpr size_t MAX_SUGGESTIONS = 6;
	RecommendedFriends message;
	for(auto &bot : bots(player.server)) {
		// For a new player this access adds the first friends, so those bots are already excluded
		// from the suggestions.
		const bool isFriend = friendshipsOf(player).friends.contains(bot->id);
		if(isOnline(*bot) && !isFriend && message.invitee_info.size() < MAX_SUGGESTIONS)
			message.invitee_info.push_back(toPlayerCard(*bot));
	}
	if(!message.invitee_info.empty())
		player.push(message);
}
