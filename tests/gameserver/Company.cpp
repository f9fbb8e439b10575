#include "gameserver/Company.h"
#include "core/Enums.h"
#include "gameserver/Demons.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Ladders.h"
#include "gameserver/NewDay.h"
#include "gameserver/Passers.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"

namespace {
constexpr int MIN_FRIEND_LEVEL = 5, MAX_SUGGESTIONS = 6, STAMINA_PER_GIFT = 5, FIRST_FRIENDS = 5, FIRST_INVITATIONS = 2;

constexpr struct {
	const char *name;
	int career, gender, level, attack, vip, away; // attack: from equipment; away: days offline, -1 for online
} FIRST_BOTS[] = {{"燕小七", 2, 2, 45, 456, 7, -1}, {"南山樵", 3, 1, 41, 402, 2, -1}, {"白芷", 3, 2, 38, 331, 0, -1},
				  {"青衫客", 2, 1, 44, 442, 10, 0}, {"沈青霜", 1, 2, 40, 360, 7, 3},  {"红缨", 1, 2, 43, 436, 4, -1},
				  {"柳三更", 2, 1, 39, 320, 0, -1}, {"铁衣", 1, 1, 42, 416, 1, -1},	  {"云中雁", 3, 1, 36, 302, 0, 1},
				  {"阿灯", 2, 2, 40, 352, 3, -1},	{"醉书生", 3, 1, 41, 395, 5, -1}, {"锦娘", 3, 2, 37, 319, 0, 2}};

struct BotPresence {
	int offlineDays = -1;
};

// Each player begins with some bots as friends, and with friend requests from other bots. Friends who are bots send
// gifts once after each start of the server.
Friendships &friendshipsOf(Player &player)
{
	auto &friendships = player.data<Friendships>();
	if(!friendships.savedFriends.empty() || !friendships.savedRequests.empty()) {
		bots(player.server);
		guilds(player.server);
	}
	for(const auto &[names, ids] : {std::pair(&friendships.savedFriends, &friendships.friends),
									{&friendships.savedRequests, &friendships.requests}})
		for(auto &name : std::exchange(*names, {}))
			if(const auto other = player.server.findPlayerByName(name))
				ids->insert(other->id);
	if(!player.line || std::exchange(friendships.hasBotGifts, true))
		return friendships;
	const auto all = bots(player.server);
	const bool first = !std::exchange(friendships.hasFirstFriends, true);
	for(int i = 0; i < FIRST_FRIENDS; i++) {
		if(first)
			makeFriends(player, *all[i]);
		if(friendships.friends.contains(all[i]->id))
			friendships.gifts.push_back({all[i]->id, i, static_cast<uint8_t>(i / 2)});
	}
	for(int i = FIRST_FRIENDS; first && i < FIRST_FRIENDS + FIRST_INVITATIONS; i++)
		if(!friendships.friends.contains(all[i]->id))
			friendships.requests.insert(all[i]->id);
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

enum Refusal : uint8_t { none, nobody, away, friends, many, rejected };

Refusal sendFriendRequest(Player &player, const std::string &name)
{
	const auto other = player.server.findPlayerByName(name);
	if(!other || other.get() == &player)
		return nobody;
	if(friendshipsOf(player).friends.contains(other->id))
		return friends;
	if(friendshipsOf(*other).rejectsRequests)
		return rejected;
	if(isHuman(*other)) {
		friendshipsOf(*other).requests.insert(player.id);
		other->push(FriendRequestReceived{toPlayerCard(player)});
	} else if(other->data<BotPresence>().offlineDays < 0) {
		makeFriends(player, *other);
		player.push(InviteeAnsweredFriendRequest{other->id, 1, toPlayerCard(*other)});
	}
	return none;
}

bool answerFriendRequest(Player &player, ObjId inviter, bool accepts)
{
	const auto other = findPlayerById(player.server, inviter);
	if(!other || !friendshipsOf(player).requests.erase(inviter))
		return false;
	if(accepts)
		makeFriends(player, *other);
	other->push(InviteeAnsweredFriendRequest{player.id, accepts, toPlayerCard(player)});
	return true;
}

void sendPrivateMessage(Player &player, const SendPrivateChat &line)
{
	const auto other = findPlayerById(player.server, line.friend_id);
	if(!other || !toPlayerCard(*other).online_flag)
		return player.push(PrivateChatSent{1, line.friend_id});
	player.push(PrivateChatSent{0, line.friend_id});
	other->push(PrivateChat{line.message, toPlayerCard(player)});
	if(!isHuman(*other))
		player.push(PrivateChat{"好，老地方见。#02#", toPlayerCard(*other)});
}

// The stamina that the player can still get from friends' gifts today.
int claimableStamina(Player &player)
{
	return std::min<int>(friendshipsOf(player).gifts.size(), player.dailyData<GiftsToday>().remainingTakes) *
		   STAMINA_PER_GIFT;
}

bool removeFriend(Player &player, ObjId friendId)
{
	auto &friendships = friendshipsOf(player);
	// Remove the former friend's gifts, because the client wouldn't list them.
	if(std::erase_if(friendships.gifts, [=](auto &gift) { return gift.sender_id == friendId; }))
		player.push(ClaimableGiftStamina{claimableStamina(player)});
	return friendships.friends.erase(friendId);
}

StaminaGiftList makeGiftList(Player &player)
{
	return {friendshipsOf(player).gifts, player.dailyData<GiftsToday>().remainingTakes, claimableStamina(player)};
}

void sendStaminaGift(Player &sender, ObjId receiverId)
{
	const auto other = findPlayerById(sender.server, receiverId);
	if(!other || !sender.dailyData<GiftsToday>().receivers.insert(receiverId).second)
		return;
	friendshipsOf(*other).gifts.push_back({sender.id, static_cast<int>(friendshipsOf(*other).gifts.size()), 0});
	other->push(makeGiftList(*other)); // updates the list of gifts, which may be open
	other->push(ClaimableGiftStamina{claimableStamina(*other)});
	countDailyTaskProgress(sender, FunctionIDS::Friend);
}

enum TakeRefusal : uint8_t { NO_TIMES = 1, NO_GIFT = 3 };

int claimStaminaGifts(Player &player, size_t count)
{
	int &left = player.dailyData<GiftsToday>().remainingTakes;
	count = std::min<size_t>(count, left);
	left -= count;
	giveRewards(player, {{.type = RewardType::ePs, .num = static_cast<int>(count) * STAMINA_PER_GIFT}});
	return count;
}

const Kept friendships("friends", [](Player &player, Archive &archive) {
	auto &friendships = player.data<Friendships>();
	for(const auto &[names, ids] : {std::pair(&friendships.savedFriends, &friendships.friends),
									{&friendships.savedRequests, &friendships.requests}})
		for(const ObjId id : *ids)
			if(const auto other = findPlayerById(player.server, id))
				names->insert(other->role.ga.name);
	auto gifts = friendships.gifts; // without those of bots, which send new ones after each start of the server
	std::erase_if(gifts, [&](auto &gift) {
		const auto from = findPlayerById(player.server, gift.sender_id);
		return !from || !isHuman(*from);
	});
	archive(friendships.savedFriends, friendships.rejectsRequests, friendships.savedRequests,
			friendships.hasFirstFriends, gifts);
	if(friendships.gifts.empty())
		friendships.gifts = std::move(gifts);
});

const Kept takes("giftsToday", serializeToday<GiftsToday, &GiftsToday::remainingTakes>);

const Feature friendship([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		if(player.role.ga.lv >= MIN_FRIEND_LEVEL && !player.data<Friendships>().hasBotGifts)
			suggestBotsAsFriends(player);
	});
	server.answer<RequestFriends>([](Player &player, const RequestFriends &) {
		player.push(PendingFriendRequests{toPlayerCards(player, friendshipsOf(player).requests)});
		return FriendList{.friends = toPlayerCards(player, friendshipsOf(player).friends),
						  .auto_reject = friendshipsOf(player).rejectsRequests};
	});
	server.answer<SendFriendRequest>([](Player &player, const SendFriendRequest &asked) {
		return FriendRequestSent{sendFriendRequest(player, asked.player_name), asked.player_name};
	});
	server.answer<AnswerFriendRequest>([](Player &player, const AnswerFriendRequest &asked) {
		enum : uint8_t { LAPSED = 1, IS_FRIEND = 4 };
		if(answerFriendRequest(player, asked.inviter, asked.response))
			return FriendRequestAnswered{asked.inviter};
		return FriendRequestAnswered{asked.inviter,
									 friendshipsOf(player).friends.contains(asked.inviter) ? IS_FRIEND : LAPSED};
	});
	server.answer<DeleteFriend>([](Player &player, const DeleteFriend &asked) {
		if(const auto other = findPlayerById(player.server, asked.friend_id))
			removeFriend(*other, player.id);
		return FriendDeleted{!removeFriend(player, asked.friend_id), asked.friend_id};
	});
	server.answer<SendFriendRequests>([](Player &player, const SendFriendRequests &asked) {
		FriendRequestsSent reply;
		for(auto &name : asked.player_name)
			reply.ret_info.push_back({sendFriendRequest(player, name), name});
		return reply;
	});
	server.answer<SendPrivateChat>(
		[](Player &player, const SendPrivateChat &line) { sendPrivateMessage(player, line); });
	server.answer<SetFriendAutoDecline>([](Player &player, const SetFriendAutoDecline &asked) {
		friendshipsOf(player).rejectsRequests = asked.auto_reject;
		return FriendAutoDeclineSet{};
	});
	server.answer<AcceptAllFriendRequests>([](Player &player, const AcceptAllFriendRequests &) {
		for(const ObjId inviter : std::set(friendshipsOf(player).requests))
			answerFriendRequest(player, inviter, true);
		return AllFriendRequestsAccepted{};
	});
	server.answer<RequestNearbyPlayers>([](Player &player, const RequestNearbyPlayers &) {
		NearbyPlayers near;
		for(auto &[account, roles] : player.server.rolesByAccount())
			for(auto &other : roles)
				if(other.get() != &player && (isTown(other->scene) || account == Passers::ACCOUNT)) {
					const auto card = toPlayerCard(*other);
					near.player_list.push_back({.player_id = card.player_id,
												.name = card.name,
												.career = card.career,
												.gender = card.gender,
												.lv = card.lv,
												.vip = card.vip,
												.power = card.power,
												.is_friend = friendshipsOf(player).friends.contains(card.player_id)});
				}
		return near;
	});
});

const Feature gifts([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) { player.push(ClaimableGiftStamina{claimableStamina(player)}); });
	answerAndUpdateDaily<RequestStaminaGiftReceivers>(server, [](Player &player) {
		StaminaGiftReceivers reply;
		for(const ObjId id : friendshipsOf(player).friends)
			if(!player.dailyData<GiftsToday>().receivers.contains(id))
				reply.receiver_list.push_back(id);
		return reply;
	});
	server.answer<SendStaminaGift>([](Player &player, const SendStaminaGift &asked) {
		// The friendship may have ended before the request arrived.
		const bool isFriend = friendshipsOf(player).friends.contains(asked.receiver_id);
		if(isFriend)
			sendStaminaGift(player, asked.receiver_id);
		return StaminaGiftSent{!isFriend, asked.receiver_id};
	});
	server.answer<SendAllStaminaGifts>([](Player &player, const SendAllStaminaGifts &) {
		for(const ObjId id : friendshipsOf(player).friends)
			sendStaminaGift(player, id);
		return AllStaminaGiftsSent{};
	});
	answerAndUpdateDaily<RequestStaminaGifts>(server, makeGiftList);
	server.answer<ClaimStaminaGift>([](Player &player, const ClaimStaminaGift &asked) {
		auto &friendships = friendshipsOf(player);
		const auto gift = std::find_if(friendships.gifts.begin(), friendships.gifts.end(), [&](auto &it) {
			return it.sender_id == asked.sender_id && it.send_time == asked.send_time;
		});
		if(gift == friendships.gifts.end() || !claimStaminaGifts(player, 1))
			return StaminaGiftClaimed{.ret = gift == friendships.gifts.end() ? NO_GIFT : NO_TIMES,
									  .remain_times = player.dailyData<GiftsToday>().remainingTakes};
		friendships.gifts.erase(gift);
		player.push(ClaimableGiftStamina{claimableStamina(player)});
		return StaminaGiftClaimed{0, player.dailyData<GiftsToday>().remainingTakes, asked.sender_id, asked.send_time};
	});
	server.answer<ClaimAllStaminaGifts>([](Player &player, const ClaimAllStaminaGifts &) {
		auto &friendships = friendshipsOf(player);
		if(friendships.gifts.empty())
			return AllStaminaGiftsClaimed{NO_GIFT, player.dailyData<GiftsToday>().remainingTakes};
		const int taken = claimStaminaGifts(player, friendships.gifts.size());
		friendships.gifts.erase(friendships.gifts.begin(), friendships.gifts.begin() + taken);
		player.push(ClaimableGiftStamina{claimableStamina(player)});
		return AllStaminaGiftsClaimed{uint8_t(taken ? 0 : NO_TIMES), player.dailyData<GiftsToday>().remainingTakes,
									  taken};
	});
});

template <class Value> DATA_RANK_DATA makePlayerRanking(GameServer &server, const Player &me, Value value)
{
	std::vector<DATA_RANK_PLAYER> all;
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles) {
			const auto card = toPlayerCard(*player);
			all.push_back({.player_id = card.player_id,
						   .name = card.name,
						   .career = card.career,
						   .gender = card.gender,
						   .level = card.lv,
						   .power = card.power});
		}
	std::stable_sort(all.begin(), all.end(), [&](auto &a, auto &b) { return value(a) > value(b); });
	DATA_RANK_DATA ranks;
	for(auto &player : all) {
		player.rank = &player - all.data() + 1;
		if(player.player_id == me.id)
			ranks.player_rank = player.rank;
	}
	constexpr size_t TOLD = 50; // the whole ranking wouldn't fit into a frame
	all.resize(std::min(all.size(), TOLD));
	ranks.rank_players = std::move(all);
	return ranks;
}

const Feature rankings([](GameServer &server) {
	const auto byPower = [](const DATA_RANK_PLAYER &it) { return it.power; };
	const auto byLevel = [](const DATA_RANK_PLAYER &it) { return int(it.level); };
	const auto onLadder = [](Player &player, int function) {
		return makePlayerRanking(player.server, player, [it = Ladder(player, function)](const DATA_RANK_PLAYER &who) {
			return -it.rankOf(who.player_id);
		});
	};
	server.answer<RequestAllRankings>([=](Player &player, const RequestAllRankings &) {
		bots(player.server);
		const auto power = makePlayerRanking(player.server, player, byPower),
				   level = makePlayerRanking(player.server, player, byLevel);
		return AllRankings{{onLadder(player, FunctionIDS::Arena), power, level, onLadder(player, FunctionIDS::Ring),
							makeDemonHunterRanking(player)}};
	});
	server.answer<RequestRankingChampions>([=](Player &player, const RequestRankingChampions &) {
		bots(player.server);
		return RankingChampions{onLadder(player, FunctionIDS::Arena).rank_players[0],
								makePlayerRanking(player.server, player, byPower).rank_players[0],
								makePlayerRanking(player.server, player, byLevel).rank_players[0]};
	});
});
}

const std::vector<std::shared_ptr<Player>> bots(GameServer &server)
{
	std::vector<std::shared_ptr<Player>> all;
	for(auto &person : FIRST_BOTS) {
		auto player = server.findPlayerByName(person.name);
		if(!player) {
			const int number = GameServer::FRIEND_BOTS + all.size();
			player = server.createBot(number, Passers::ACCOUNT, person.name, person.career, person.gender);
			player->role.ga.lv = person.level;
			player->role.ga.vip = person.vip;
			setAttributesFrom(*player, "equip", {{BattleAttribute::total_attack, person.attack}});
			player->data<BotPresence>().offlineDays = person.away;
		}
		all.push_back(player);
	}
	return all;
}

DATA_FRIEND_INFO toPlayerCard(const Player &player)
{
	const auto &role = player.role.ga;
	const int offlineDays =
		isHuman(player) && !player.line ? 0 : const_cast<Player &>(player).data<BotPresence>().offlineDays;
	return {.player_id = player.id,
			.name = role.name,
			.career = role.career,
			.gender = role.gender,
			.lv = static_cast<uint8_t>(role.lv),
			.vip = static_cast<uint8_t>(role.vip),
			.power = player.role.ba.power,
			.online_flag = offlineDays < 0,
			.offline_days = std::max(offlineDays, 0)};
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
	std::vector<std::shared_ptr<Player>> all;
	for(auto &[account, roles] : server.rolesByAccount())
		if(account != Passers::ACCOUNT && account != Guild::ACCOUNT)
			all.insert(all.end(), roles.begin(), roles.end());
	return all;
}

const std::set<ObjId> &friendIds(Player &player)
{
	return friendshipsOf(player).friends;
}

void makeFriends(Player &one, Player &other)
{
	for(const auto &[player, friendOfPlayer] : {std::pair(&one, &other), {&other, &one}}) {
		friendshipsOf(*player).friends.insert(friendOfPlayer->id);
		// The players are friends now, so an open request needs no answer.
		if(friendshipsOf(*player).requests.erase(friendOfPlayer->id))
			player->push(PendingFriendRequests{toPlayerCards(*player, friendshipsOf(*player).requests)});
	}
}

void suggestBotsAsFriends(Player &player)
{
	RecommendedFriends message;
	for(auto &stranger : bots(player.server))
		if(!friendshipsOf(player).friends.contains(stranger->id) && message.invitee_info.size() < MAX_SUGGESTIONS)
			message.invitee_info.push_back(toPlayerCard(*stranger));
	player.push(message);
}
