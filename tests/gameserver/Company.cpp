#include "gameserver/Company.h"
#include "core/Enums.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Passers.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"

// Friends, gifts of stamina between friends, and private messages. The other player may be a bot.
namespace {
// ---------------------------------------------------------------- bots

// clang-format off
constexpr struct {
	const char *name;
	int career, gender, level, attack, vip, offlineDays; // attack: from equipment; offlineDays: -1 for online
} FIRST_BOTS[] = {
	{"燕小七", 2, 2, 45, 456, 7, -1},
	{"南山樵", 3, 1, 41, 402, 2, -1},
	{"白芷", 3, 2, 38, 331, 0, -1},
	{"青衫客", 2, 1, 44, 442, 10, 0},
	{"沈青霜", 1, 2, 40, 360, 7, 3},
	{"红缨", 1, 2, 43, 436, 4, -1},
	{"柳三更", 2, 1, 39, 320, 0, -1},
	{"铁衣", 1, 1, 42, 416, 1, -1},
	{"云中雁", 3, 1, 36, 302, 0, 1},
	{"阿灯", 2, 2, 40, 352, 3, -1},
	{"醉书生", 3, 1, 41, 395, 5, -1},
	{"锦娘", 3, 2, 37, 319, 0, 2},
};
// clang-format on

struct BotPresence {
	int offlineDays = -1; // -1 for online
};

int offlineDays(const Player &player) // -1 for online
{
	if(isHuman(player))
		return player.line ? -1 : 0;
	return const_cast<Player &>(player).data<BotPresence>().offlineDays;
}

// ---------------------------------------------------------------- friends

constexpr int FIRST_FRIENDS = 5, FIRST_REQUESTS = 2; // bots that are friends from the beginning, or want to be

// The player's friends at the beginning are bots, and other bots send friend requests. Friends who are bots send gifts
// once after each start of the server.
void addBotFriends(Player &player, Friendships &friendships)
{
	const auto allBots = bots(player.server);
	if(!friendships.hasFirstFriends) {
		friendships.hasFirstFriends = true;
		for(int i = 0; i < FIRST_FRIENDS; i++)
			makeFriends(player, *allBots[i]);
		for(int i = FIRST_FRIENDS; i < FIRST_FRIENDS + FIRST_REQUESTS; i++)
			if(!friendships.friends.contains(allBots[i]->id))
				friendships.requests.insert(allBots[i]->id);
	}

	for(int i = 0; i < FIRST_FRIENDS; i++)
		if(friendships.friends.contains(allBots[i]->id))
			friendships.gifts.push_back({.sender_id = allBots[i]->id, .send_time = i, .days = uint8_t(i / 2)});
}

void moveNamesToIds(GameServer &server, std::set<std::string> &names, std::set<ObjId> &ids)
{
	for(auto &name : names)
		if(const auto player = server.findPlayerByName(name))
			ids.insert(player->id);
	names.clear();
}

// Completes the data when it is first needed: after a restart, the friends are only known by name.
Friendships &friendshipsOf(Player &player)
{
	auto &friendships = player.data<Friendships>();
	if(!friendships.savedFriends.empty() || !friendships.savedRequests.empty()) {
		// Create the bots, which may be among the friends.
		bots(player.server);
		guilds(player.server);
		moveNamesToIds(player.server, friendships.savedFriends, friendships.friends);
		moveNamesToIds(player.server, friendships.savedRequests, friendships.requests);
	}

	const bool isOnline = player.line != nullptr;
	if(isOnline && !friendships.hasBotGifts) {
		friendships.hasBotGifts = true;
		addBotFriends(player, friendships);
	}
	return friendships;
}

std::vector<DATA_FRIEND_INFO> toPlayerCards(Player &player, const std::set<ObjId> &ids)
{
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
	if(!other || other.get() == &player)
		return UNKNOWN_PLAYER;
	if(friendshipsOf(player).friends.contains(other->id))
		return ALREADY_FRIENDS;
	if(friendshipsOf(*other).rejectsRequests)
		return REJECTS_REQUESTS;

	if(isHuman(*other)) {
		friendshipsOf(*other).requests.insert(player.id);
		other->push(FriendRequestReceived{toPlayerCard(player)});
	} else if(offlineDays(*other) < 0) {
		makeFriends(player, *other);
		player.push(InviteeAnsweredFriendRequest{other->id, 1, toPlayerCard(*other)});
	}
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
	if(!inviter || !friendshipsOf(player).requests.erase(inviterId))
		return false;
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
	if(!receiver || !toPlayerCard(*receiver).online_flag)
		return player.push(PrivateChatSent{NOT_ONLINE, request.friend_id});

	player.push(PrivateChatSent{0, request.friend_id});
	receiver->push(PrivateChat{request.message, toPlayerCard(player)});
	if(!isHuman(*receiver))
		player.push(PrivateChat{"好，老地方见。#02#", toPlayerCard(*receiver)});
}

// ---------------------------------------------------------------- gifts

constexpr int STAMINA_PER_GIFT = 5;
enum ClaimRefusal : uint8_t { NO_CLAIMS_LEFT = 1, NO_GIFT = 3 };

// The stamina that the player can still get from friends' gifts today.
int claimableStamina(Player &player)
{
	const int gifts = friendshipsOf(player).gifts.size();
	return std::min(gifts, player.dailyData<GiftsToday>().remainingClaims) * STAMINA_PER_GIFT;
}

StaminaGiftList makeGiftList(Player &player)
{
	return {friendshipsOf(player).gifts, player.dailyData<GiftsToday>().remainingClaims, claimableStamina(player)};
}

// The friends who haven't got a gift from this player today.
StaminaGiftReceivers makeReceiverList(Player &player)
{
	StaminaGiftReceivers reply;
	for(const ObjId id : friendshipsOf(player).friends)
		if(!player.dailyData<GiftsToday>().receivers.contains(id))
			reply.receiver_list.push_back(id);
	return reply;
}

// Has no effect if the friend already got a gift today.
void sendGift(Player &sender, ObjId receiverId)
{
	const auto receiver = findPlayerById(sender.server, receiverId);
	if(!receiver)
		return;
	const bool isFirstToday = sender.dailyData<GiftsToday>().receivers.insert(receiverId).second;
	if(!isFirstToday)
		return;

	auto &gifts = friendshipsOf(*receiver).gifts;
	gifts.push_back({.sender_id = sender.id, .send_time = int(gifts.size())});
	receiver->push(makeGiftList(*receiver)); // updates the list of gifts, which may be open
	receiver->push(ClaimableGiftStamina{claimableStamina(*receiver)});
	countDailyTaskProgress(sender, FunctionIDS::Friend);
}

StaminaGiftSent sendGiftToFriend(Player &player, const SendStaminaGift &request)
{
	enum Refusal : uint8_t { NOT_A_FRIEND = 1 };

	// The friendship may have ended before the request arrived.
	if(!friendshipsOf(player).friends.contains(request.receiver_id))
		return {NOT_A_FRIEND, request.receiver_id};
	sendGift(player, request.receiver_id);
	return {0, request.receiver_id};
}

// Gives the player the stamina of so many gifts, or of fewer if today's limit is reached. Returns their number.
int claimStamina(Player &player, int giftCount)
{
	int &remainingClaims = player.dailyData<GiftsToday>().remainingClaims;
	const int claimed = std::min(giftCount, remainingClaims);
	remainingClaims -= claimed;
	giveRewards(player, {{.type = RewardType::ePs, .num = claimed * STAMINA_PER_GIFT}});
	return claimed;
}

StaminaGiftClaimed claimGift(Player &player, const ClaimStaminaGift &request)
{
	const int &remainingClaims = player.dailyData<GiftsToday>().remainingClaims;
	auto &gifts = friendshipsOf(player).gifts;
	const auto gift = std::find_if(gifts.begin(), gifts.end(), [&](auto &it) {
		return it.sender_id == request.sender_id && it.send_time == request.send_time;
	});
	if(gift == gifts.end())
		return {NO_GIFT, remainingClaims};
	if(!claimStamina(player, 1))
		return {NO_CLAIMS_LEFT, remainingClaims};

	gifts.erase(gift);
	player.push(ClaimableGiftStamina{claimableStamina(player)});
	return {0, remainingClaims, request.sender_id, request.send_time};
}

AllStaminaGiftsClaimed claimAllGifts(Player &player)
{
	const int &remainingClaims = player.dailyData<GiftsToday>().remainingClaims;
	auto &gifts = friendshipsOf(player).gifts;
	if(gifts.empty())
		return {NO_GIFT, remainingClaims};

	const int claimed = claimStamina(player, gifts.size());
	gifts.erase(gifts.begin(), gifts.begin() + claimed);
	player.push(ClaimableGiftStamina{claimableStamina(player)});
	const uint8_t result = claimed ? 0 : NO_CLAIMS_LEFT;
	return {result, remainingClaims, claimed}; // the client expects the number of gifts, not the stamina
}

// Returns false if they weren't friends.
bool removeFriend(Player &player, ObjId friendId)
{
	auto &friendships = friendshipsOf(player);
	// Remove the former friend's gifts, because the client wouldn't list them.
	const size_t removedGifts =
		std::erase_if(friendships.gifts, [&](auto &gift) { return gift.sender_id == friendId; });
	if(removedGifts)
		player.push(ClaimableGiftStamina{claimableStamina(player)});
	return friendships.friends.erase(friendId) > 0;
}

FriendDeleted endFriendship(Player &player, const DeleteFriend &request)
{
	enum Refusal : uint8_t { NOT_A_FRIEND = 1 };

	if(const auto other = findPlayerById(player.server, request.friend_id))
		removeFriend(*other, player.id);
	const bool wasFriend = removeFriend(player, request.friend_id);
	if(!wasFriend)
		return {NOT_A_FRIEND, request.friend_id};
	return {0, request.friend_id};
}

// ---------------------------------------------------------------- data that survives a restart

void addNames(GameServer &server, const std::set<ObjId> &ids, std::set<std::string> &names)
{
	for(const ObjId id : ids)
		if(const auto player = findPlayerById(server, id))
			names.insert(player->role.ga.name);
}

// Saves the names of friends, because bots didn't always keep their ids over a restart.
void serializeFriendships(Player &player, Archive &archive)
{
	auto &friendships = player.data<Friendships>();
	addNames(player.server, friendships.friends, friendships.savedFriends);
	addNames(player.server, friendships.requests, friendships.savedRequests);

	auto gifts = friendships.gifts; // without those of bots, which send new ones after each start of the server
	std::erase_if(gifts, [&](auto &gift) {
		const auto sender = findPlayerById(player.server, gift.sender_id);
		return !sender || !isHuman(*sender);
	});
	archive(friendships.savedFriends, friendships.rejectsRequests, friendships.savedRequests,
			friendships.hasFirstFriends, gifts);
	if(friendships.gifts.empty()) // as is the case when the archive is loading
		friendships.gifts = std::move(gifts);
}

const Kept keptFriendships("friends", serializeFriendships);
const Kept keptGiftsToday("giftsToday",
						  serializeToday<GiftsToday, &GiftsToday::remainingClaims, &GiftsToday::receivers>);

const Feature friendship([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		constexpr int MIN_LEVEL = 5;
		bool &hasSuggestions = player.data<Friendships>().hasSuggestions;
		if(player.role.ga.lv < MIN_LEVEL || hasSuggestions)
			return;
		hasSuggestions = true;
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
		friendshipsOf(player).rejectsRequests = request.auto_reject;
		return FriendAutoDeclineSet{};
	});
	server.answer<DeleteFriend>(endFriendship);
	server.answer<SendPrivateChat>(sendPrivateMessage);
	server.answer<RequestNearbyPlayers>(
		[](Player &player, const RequestNearbyPlayers &) { return makeNearbyList(player); });
});

const Feature gifts([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) { player.push(ClaimableGiftStamina{claimableStamina(player)}); });
	answerAndUpdateDaily<RequestStaminaGiftReceivers>(server, makeReceiverList);
	answerAndUpdateDaily<RequestStaminaGifts>(server, makeGiftList);
	server.answer<SendStaminaGift>(sendGiftToFriend);
	server.answer<SendAllStaminaGifts>([](Player &player, const SendAllStaminaGifts &) {
		for(const ObjId id : friendshipsOf(player).friends)
			sendGift(player, id);
		return AllStaminaGiftsSent{};
	});
	server.answer<ClaimStaminaGift>(claimGift);
	server.answer<ClaimAllStaminaGifts>(
		[](Player &player, const ClaimAllStaminaGifts &) { return claimAllGifts(player); });
});
}

const std::vector<std::shared_ptr<Player>> bots(GameServer &server)
{
	std::vector<std::shared_ptr<Player>> players;
	for(auto &bot : FIRST_BOTS) {
		auto player = server.findPlayerByName(bot.name);
		if(!player) {
			const int number = GameServer::FRIEND_BOTS + players.size();
			player = server.createBot(number, Passers::ACCOUNT, bot.name, bot.career, bot.gender);
			player->role.ga.lv = bot.level;
			player->role.ga.vip = bot.vip;
			setAttributesFrom(*player, "equip", {{BattleAttribute::total_attack, bot.attack}});
			player->data<BotPresence>().offlineDays = bot.offlineDays;
		}
		players.push_back(player);
	}
	return players;
}

DATA_FRIEND_INFO toPlayerCard(const Player &player)
{
	const auto &role = player.role.ga;
	const int days = offlineDays(player);
	return {.player_id = player.id,
			.name = role.name,
			.career = role.career,
			.gender = role.gender,
			.lv = static_cast<uint8_t>(role.lv),
			.vip = static_cast<uint8_t>(role.vip),
			.power = player.role.ba.power,
			.online_flag = days < 0,
			.offline_days = std::max(days, 0)};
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

const std::set<ObjId> &friendIds(Player &player)
{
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
	addFriend(one, other);
	addFriend(other, one);
}

void suggestBotsAsFriends(Player &player)
{
	constexpr size_t MAX_SUGGESTIONS = 6;
	RecommendedFriends message;
	for(auto &bot : bots(player.server)) {
		const bool isOnline = offlineDays(*bot) < 0;
		const bool isFriend = friendshipsOf(player).friends.contains(bot->id);
		if(isOnline && !isFriend && message.invitee_info.size() < MAX_SUGGESTIONS)
			message.invitee_info.push_back(toPlayerCard(*bot));
	}
	if(!message.invitee_info.empty())
		player.push(message);
}
