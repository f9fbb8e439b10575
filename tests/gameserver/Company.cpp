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
constexpr int FROM_LEVEL = 5, OFFERED = 6, STAMINA = 5, FIRST_FRIENDS = 5, FIRST_INVITATIONS = 2;

constexpr struct {
	const char *name;
	int career, gender, level, attack, vip, away; // attack: from equipment; away: days offline, -1 for online
} PEOPLE[] = {{"燕小七", 2, 2, 45, 456, 7, -1}, {"南山樵", 3, 1, 41, 402, 2, -1}, {"白芷", 3, 2, 38, 331, 0, -1},
			  {"青衫客", 2, 1, 44, 442, 10, 0}, {"沈青霜", 1, 2, 40, 360, 7, 3},  {"红缨", 1, 2, 43, 436, 4, -1},
			  {"柳三更", 2, 1, 39, 320, 0, -1}, {"铁衣", 1, 1, 42, 416, 1, -1},	  {"云中雁", 3, 1, 36, 302, 0, 1},
			  {"阿灯", 2, 2, 40, 352, 3, -1},	{"醉书生", 3, 1, 41, 395, 5, -1}, {"锦娘", 3, 2, 37, 319, 0, 2}};

struct Unplayed {
	int away = -1;
};

// Each player begins with some bots as friends, and with friend requests from other bots. Friends who are bots send
// gifts once after each start of the server.
Friendships &of(Player &player)
{
	auto &its = player.its<Friendships>();
	if(!its.before.empty() || !its.askedBefore.empty()) {
		company(player.server);
		guilds(player.server);
	}
	for(const auto &[names, ids] : {std::pair(&its.before, &its.friends), {&its.askedBefore, &its.asking}})
		for(auto &name : std::exchange(*names, {}))
			if(const auto other = player.server.player(name))
				ids->insert(other->id);
	if(!player.line || std::exchange(its.met, true))
		return its;
	const auto all = company(player.server);
	const bool first = !std::exchange(its.known, true);
	for(int i = 0; i < FIRST_FRIENDS; i++) {
		if(first)
			befriend(player, *all[i]);
		if(its.friends.contains(all[i]->id))
			its.gifts.push_back({all[i]->id, i, static_cast<uint8_t>(i / 2)});
	}
	for(int i = FIRST_FRIENDS; first && i < FIRST_FRIENDS + FIRST_INVITATIONS; i++)
		if(!its.friends.contains(all[i]->id))
			its.asking.insert(all[i]->id);
	return its;
}

std::vector<DATA_FRIEND_INFO> cardsOf(Player &player, const std::set<ObjId> &ids)
{
	std::vector<DATA_FRIEND_INFO> cards;
	for(const ObjId id : ids)
		if(const auto other = playerOf(player.server, id))
			cards.push_back(toPlayerCard(*other));
	return cards;
}

enum Refusal : uint8_t { none, nobody, away, friends, many, rejected };

Refusal invite(Player &player, const std::string &name)
{
	const auto other = player.server.player(name);
	if(!other || other.get() == &player)
		return nobody;
	if(of(player).friends.contains(other->id))
		return friends;
	if(of(*other).rejects)
		return rejected;
	if(isPlayed(*other)) {
		of(*other).asking.insert(player.id);
		other->push(SCMD11022{toPlayerCard(player)});
	} else if(other->its<Unplayed>().away < 0) {
		befriend(player, *other);
		player.push(SCMD11024{other->id, 1, toPlayerCard(*other)});
	}
	return none;
}

bool answer(Player &player, ObjId inviter, bool accepts)
{
	const auto other = playerOf(player.server, inviter);
	if(!other || !of(player).asking.erase(inviter))
		return false;
	if(accepts)
		befriend(player, *other);
	other->push(SCMD11024{player.id, accepts, toPlayerCard(player)});
	return true;
}

void write(Player &player, const CCMD11030 &line)
{
	const auto other = playerOf(player.server, line.friend_id);
	if(!other || !toPlayerCard(*other).online_flag)
		return player.push(SCMD11030{1, line.friend_id});
	player.push(SCMD11030{0, line.friend_id});
	other->push(SCMD11031{line.message, toPlayerCard(player)});
	if(!isPlayed(*other))
		player.push(SCMD11031{"好，老地方见。#02#", toPlayerCard(*other)});
}

// The stamina that the player can still get from friends' gifts today.
int receivable(Player &player)
{
	return std::min<int>(of(player).gifts.size(), player.today<GiftsToday>().takes) * STAMINA;
}

bool forget(Player &player, ObjId who)
{
	auto &its = of(player);
	// Remove the former friend's gifts, because the client wouldn't list them.
	if(std::erase_if(its.gifts, [=](auto &gift) { return gift.sender_id == who; }))
		player.push(SCMD11066{receivable(player)});
	return its.friends.erase(who);
}

SCMD11063 giftsOf(Player &player)
{
	return {of(player).gifts, player.today<GiftsToday>().takes, receivable(player)};
}

void giveStamina(Player &from, ObjId to)
{
	const auto other = playerOf(from.server, to);
	if(!other || !from.today<GiftsToday>().given.insert(to).second)
		return;
	of(*other).gifts.push_back({from.id, static_cast<int>(of(*other).gifts.size()), 0});
	other->push(giftsOf(*other)); // updates the list of gifts, which may be open
	other->push(SCMD11066{receivable(*other)});
	everydayTaskDone(from, FunctionIDS::Friend);
}

enum TakeRefusal : uint8_t { NO_TIMES = 1, NO_GIFT = 3 };

int take(Player &player, size_t number)
{
	int &left = player.today<GiftsToday>().takes;
	number = std::min<size_t>(number, left);
	left -= number;
	give(player, {{.type = RewardType::ePs, .num = static_cast<int>(number) * STAMINA}});
	return number;
}

const Kept friendships("friends", [](Player &player, Chest &archive) {
	auto &friendships = player.its<Friendships>();
	for(const auto &[names, ids] :
		{std::pair(&friendships.before, &friendships.friends), {&friendships.askedBefore, &friendships.asking}})
		for(const ObjId id : *ids)
			if(const auto other = playerOf(player.server, id))
				names->insert(other->role.ga.name);
	auto gifts = friendships.gifts; // without those of bots, which send new ones after each start of the server
	std::erase_if(gifts, [&](auto &gift) {
		const auto from = playerOf(player.server, gift.sender_id);
		return !from || !isPlayed(*from);
	});
	archive(friendships.before, friendships.rejects, friendships.askedBefore, friendships.known, gifts);
	if(friendships.gifts.empty())
		friendships.gifts = std::move(gifts);
});

const Kept takes("giftsToday", keepToday<GiftsToday, &GiftsToday::takes>);

const Feature friendship([](GameServer &server) {
	server.greet([](Player &player) {
		if(player.role.ga.lv >= FROM_LEVEL && !player.its<Friendships>().met)
			recommend(player);
	});
	server.answer<CCMD11020>([](Player &player, const CCMD11020 &) {
		player.push(SCMD11027{cardsOf(player, of(player).asking)});
		return SCMD11020{.friends = cardsOf(player, of(player).friends), .auto_reject = of(player).rejects};
	});
	server.answer<CCMD11021>([](Player &player, const CCMD11021 &asked) {
		return SCMD11021{invite(player, asked.player_name), asked.player_name};
	});
	server.answer<CCMD11023>([](Player &player, const CCMD11023 &asked) {
		enum : uint8_t { LAPSED = 1, IS_FRIEND = 4 };
		if(answer(player, asked.inviter, asked.response))
			return SCMD11023{asked.inviter};
		return SCMD11023{asked.inviter, of(player).friends.contains(asked.inviter) ? IS_FRIEND : LAPSED};
	});
	server.answer<CCMD11025>([](Player &player, const CCMD11025 &asked) {
		if(const auto other = playerOf(player.server, asked.friend_id))
			forget(*other, player.id);
		return SCMD11025{!forget(player, asked.friend_id), asked.friend_id};
	});
	server.answer<CCMD11029>([](Player &player, const CCMD11029 &asked) {
		SCMD11029 reply;
		for(auto &name : asked.player_name)
			reply.ret_info.push_back({invite(player, name), name});
		return reply;
	});
	server.answer<CCMD11030>([](Player &player, const CCMD11030 &line) { write(player, line); });
	server.answer<CCMD11032>([](Player &player, const CCMD11032 &asked) {
		of(player).rejects = asked.auto_reject;
		return SCMD11032{};
	});
	server.answer<CCMD11033>([](Player &player, const CCMD11033 &) {
		for(const ObjId inviter : std::set(of(player).asking))
			answer(player, inviter, true);
		return SCMD11033{};
	});
	server.answer<CCMD11080>([](Player &player, const CCMD11080 &) {
		SCMD11080 near;
		for(auto &[account, roles] : player.server.allRoles())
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
												.is_friend = of(player).friends.contains(card.player_id)});
				}
		return near;
	});
});

const Feature gifts([](GameServer &server) {
	server.greet([](Player &player) { player.push(SCMD11066{receivable(player)}); });
	answerByDay<CCMD11060>(server, [](Player &player) {
		SCMD11060 reply;
		for(const ObjId id : of(player).friends)
			if(!player.today<GiftsToday>().given.contains(id))
				reply.receiver_list.push_back(id);
		return reply;
	});
	server.answer<CCMD11061>([](Player &player, const CCMD11061 &asked) {
		const bool isFriend = of(player).friends.contains(asked.receiver_id); // the friendship may have ended meanwhile
		if(isFriend)
			giveStamina(player, asked.receiver_id);
		return SCMD11061{!isFriend, asked.receiver_id};
	});
	server.answer<CCMD11062>([](Player &player, const CCMD11062 &) {
		for(const ObjId id : of(player).friends)
			giveStamina(player, id);
		return SCMD11062{};
	});
	answerByDay<CCMD11063>(server, giftsOf);
	server.answer<CCMD11064>([](Player &player, const CCMD11064 &asked) {
		auto &friendships = of(player);
		const auto gift = std::find_if(friendships.gifts.begin(), friendships.gifts.end(), [&](auto &it) {
			return it.sender_id == asked.sender_id && it.send_time == asked.send_time;
		});
		if(gift == friendships.gifts.end() || !take(player, 1))
			return SCMD11064{.ret = gift == friendships.gifts.end() ? NO_GIFT : NO_TIMES,
							 .remain_times = player.today<GiftsToday>().takes};
		friendships.gifts.erase(gift);
		player.push(SCMD11066{receivable(player)});
		return SCMD11064{0, player.today<GiftsToday>().takes, asked.sender_id, asked.send_time};
	});
	server.answer<CCMD11065>([](Player &player, const CCMD11065 &) {
		auto &friendships = of(player);
		if(friendships.gifts.empty())
			return SCMD11065{NO_GIFT, player.today<GiftsToday>().takes};
		const int taken = take(player, friendships.gifts.size());
		friendships.gifts.erase(friendships.gifts.begin(), friendships.gifts.begin() + taken);
		player.push(SCMD11066{receivable(player)});
		return SCMD11065{uint8_t(taken ? 0 : NO_TIMES), player.today<GiftsToday>().takes, taken};
	});
});

template <class Value> DATA_RANK_DATA ranked(GameServer &server, const Player &me, Value value)
{
	std::vector<DATA_RANK_PLAYER> all;
	for(auto &[account, roles] : server.allRoles())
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
		return ranked(player.server, player, [it = Ladder(player, function)](const DATA_RANK_PLAYER &who) {
			return -it.rankOf(who.player_id);
		});
	};
	server.answer<CCMD13999>([=](Player &player, const CCMD13999 &) {
		company(player.server);
		const auto power = ranked(player.server, player, byPower), level = ranked(player.server, player, byLevel);
		return SCMD13999{{onLadder(player, FunctionIDS::Arena), power, level, onLadder(player, FunctionIDS::Ring),
						  huntersToday(player)}};
	});
	server.answer<CCMD13998>([=](Player &player, const CCMD13998 &) {
		company(player.server);
		return SCMD13998{onLadder(player, FunctionIDS::Arena).rank_players[0],
						 ranked(player.server, player, byPower).rank_players[0],
						 ranked(player.server, player, byLevel).rank_players[0]};
	});
});
}

const std::vector<std::shared_ptr<Player>> company(GameServer &server)
{
	std::vector<std::shared_ptr<Player>> all;
	for(auto &person : PEOPLE) {
		auto player = server.player(person.name);
		if(!player) {
			player = server.makeRole(Passers::ACCOUNT, person.name, person.career, person.gender);
			player->role.ga.lv = person.level;
			player->role.ga.vip = person.vip;
			strengthen(*player, "equip", {{BattleAttribute::total_attack, person.attack}});
			player->its<Unplayed>().away = person.away;
		}
		all.push_back(player);
	}
	return all;
}

DATA_FRIEND_INFO toPlayerCard(const Player &player)
{
	const auto &role = player.role.ga;
	const int away = isPlayed(player) && !player.line ? 0 : const_cast<Player &>(player).its<Unplayed>().away;
	return {.player_id = player.id,
			.name = role.name,
			.career = role.career,
			.gender = role.gender,
			.lv = static_cast<uint8_t>(role.lv),
			.vip = static_cast<uint8_t>(role.vip),
			.power = player.role.ba.power,
			.online_flag = away < 0,
			.offline_days = std::max(away, 0)};
}

std::shared_ptr<Player> playerOf(GameServer &server, ObjId id)
{
	for(auto &[account, roles] : server.allRoles())
		for(auto &player : roles)
			if(player->id == id)
				return player;
	return nullptr;
}

std::vector<std::shared_ptr<Player>> whoPlay(GameServer &server)
{
	std::vector<std::shared_ptr<Player>> all;
	for(auto &[account, roles] : server.allRoles())
		if(account != Passers::ACCOUNT && account != Guild::ACCOUNT)
			all.insert(all.end(), roles.begin(), roles.end());
	return all;
}

const std::set<ObjId> &friendsOf(Player &player)
{
	return of(player).friends;
}

void befriend(Player &one, Player &other)
{
	for(const auto &[player, who] : {std::pair(&one, &other), {&other, &one}}) {
		of(*player).friends.insert(who->id);
		if(of(*player).asking.erase(who->id)) // they are friends now, so the request needs no answer
			player->push(SCMD11027{cardsOf(*player, of(*player).asking)});
	}
}

void recommend(Player &player)
{
	SCMD11028 told;
	for(auto &stranger : company(player.server))
		if(!of(player).friends.contains(stranger->id) && told.invitee_info.size() < OFFERED)
			told.invitee_info.push_back(toPlayerCard(*stranger));
	player.push(told);
}
