#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Bag.h"
#include "gameserver/Guilds.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_13.h"
#include <random>

// Red packets: a member of a guild gives gold, and the other members take shares of it. Bots do both, too.
namespace {
using namespace RedPacketState;
enum SendRefusal : uint8_t { NO_GOLD = 1, NO_TIMES, BAD_SUM, BAD_SHARES, OUTSIDE };
enum GrabRefusal : uint8_t { ALL_GONE = 1, HAS_SHARE, EXPIRED, NO_GUILD = 5 };
constexpr int PACKET = 91260001; // goods id
constexpr int SENDS_A_DAY = 3, MOST_SHARES = 100, MOST_GOLD = 10000;
constexpr double LASTS = ONE_DAY_SECONDS, TAKES_EVERY = 5, GIVES_EVERY = 1800; // seconds

struct Share {
	ObjId player;
	DATA_REDPACKET_DETAIL_ITEM its;
};

struct Packet {
	ObjId id;
	Player *sender;
	int money, shares;
	double sent;
	int left = money; // gold
	std::vector<Share> taken = {};

	bool expired() const { return the<WallClock>().now() > sent + LASTS; }
	bool empty() const { return std::ssize(taken) >= shares; }
	const Share *of(ObjId player) const
	{
		const auto it = std::ranges::find(taken, player, &Share::player);
		return it == taken.end() ? nullptr : &*it;
	}
};

struct Purse { // the red packets of a guild
	std::vector<Packet> packets;
	double taken = 0, given = 0; // when a bot last took a share, and when bots last gave packets
};

struct Purses {
	std::map<ObjId, Purse> all;
	std::mt19937 chance{23};
	int last = 0;
};

struct SentToday {
	int times = 0;
};

Purses &purses(GameServer &server)
{
	guilds(server);
	return server.rolesOf(Guild::ACCOUNT).front()->its<Purses>();
}

Purse *purseOf(Player &player)
{
	const auto guild = Guild::of(player);
	return guild ? &purses(player.server).all[guild->id] : nullptr;
}

DATA_RED_PACKET seenBy(const Packet &packet, ObjId reader)
{
	const Share *own = packet.of(reader);
	const auto best = std::ranges::max_element(packet.taken, {}, [](auto &share) { return share.its.gold; });
	const bool any = best != packet.taken.end();
	return {.id = packet.id,
			.sender_id = packet.sender->id,
			.sender_name = packet.sender->role.ga.name,
			.money = packet.money,
			.num_limit = packet.shares,
			.max_money_receiver = any ? best->its.name : "",
			.max_money = any ? best->its.gold : 0,
			.my_money = own ? own->its.gold : 0,
			.left_num = packet.shares - int(packet.taken.size()),
			.state = own				? REDPACKET_STATE_GRABBED
					 : packet.expired() ? REDPACKET_STATE_EXPIRED
					 : packet.empty()	? REDPACKET_STATE_NOT_GRAB
										: REDPACKET_STATE_GRABABLE,
			.timestamp = int(packet.sent),
			.left_time = std::max(0, int(packet.sent + LASTS - the<WallClock>().now()))};
}

void tell(Guild &guild, const Packet &packet)
{
	for(auto &member : guild.members)
		if(member.player->line) {
			member.player->push(SCMD13511{seenBy(packet, member.player->id)});
			tellRedPackets(*member.player);
		}
}

void put(Player &sender, int money, int shares)
{
	auto &all = purses(sender.server);
	auto &packets = purseOf(sender)->packets;
	packets.push_back({ObjId(600000 + ++all.last), &sender, money, shares, the<WallClock>().now()});
	tell(*Guild::of(sender), packets.back());
}

// The size of the share is random, but at least one gold is left for each of the remaining shares.
int take(Player &player, Packet &packet)
{
	const int others = packet.shares - packet.taken.size() - 1;
	const int most = std::max(1, std::min(packet.left - others, 2 * packet.left / (others + 1)));
	const int gold = others ? std::uniform_int_distribution(1, most)(purses(player.server).chance) : packet.left;
	packet.left -= gold;
	packet.taken.push_back({player.id, {player.role.ga.name, gold, int(the<WallClock>().now())}});
	tell(*Guild::of(player), packet);
	return gold;
}

uint8_t send(Player &player, int money, int shares)
{
	if(!Guild::of(player))
		return OUTSIDE;
	int &sent = player.today<SentToday>().times;
	const bool further = sent >= SENDS_A_DAY; // beyond the daily limit, a packet from the bag is needed
	if(further && !player.its<Bag>().count(PACKET))
		return NO_TIMES;
	if(shares < 1 || shares > MOST_SHARES)
		return BAD_SHARES;
	if(money < shares || money > MOST_GOLD)
		return BAD_SUM;
	if(!pay(player, RewardType::eGold, money))
		return NO_GOLD;
	further ? void(takeFromBag(player, PACKET, 1)) : void(sent++);
	put(player, money, shares);
	return 0;
}

SCMD13513 grab(Player &player, ObjId id)
{
	Purse *its = purseOf(player);
	if(!its)
		return {NO_GUILD, id};
	const auto packet = std::ranges::find(its->packets, id, &Packet::id);
	if(packet == its->packets.end() || packet->expired())
		return {EXPIRED, id};
	if(packet->of(player.id))
		return {HAS_SHARE, id};
	if(packet->empty())
		return {ALL_GONE, id};
	const int gold = take(player, *packet);
	give(player, {{RewardType::eGold, gold}});
	return {0, id, gold};
}

// Lets one bot take a share. Bots leave one share of each packet for the player.
void takeForOthers(Player &player, Guild &guild, Purse &its)
{
	for(auto &packet : its.packets) {
		const int free = packet.shares - packet.taken.size() - !packet.of(player.id);
		if(packet.expired() || free <= 0)
			continue;
		for(auto &member : guild.members)
			if(!isPlayed(*member.player) && member.player != packet.sender && !packet.of(member.player->id))
				return void(take(*member.player, packet));
	}
}

void goOn(Player &player)
{
	const auto guild = Guild::of(player);
	if(!guild)
		return;
	Purse &its = *purseOf(player);
	const double now = the<WallClock>().now();
	if(now > its.given + GIVES_EVERY) {
		its.given = now;
		// One message lists all packets, so old ones have to go.
		std::erase_if(its.packets, [now](auto &it) { return now > it.sent + 2 * LASTS; });
		for(auto &member : guild->members)
			if(!isPlayed(*member.player) && member.position <= 3)
				put(*member.player, 60 * (5 - member.position) + 8, 10);
	}
	if(now > its.taken + TAKES_EVERY) {
		its.taken = now;
		takeForOthers(player, *guild, its);
	}
}

const Feature redPackets([](GameServer &server) {
	server.go(goOn);
	answerByDay<CCMD13510>(server, [](Player &player) {
		const int sent = player.today<SentToday>().times;
		SCMD13510 told{.remain_times = uint8_t(SENDS_A_DAY - sent), .max_times = SENDS_A_DAY};
		if(const Purse *its = purseOf(player)) {
			for(auto &packet : its->packets)
				told.red_packets.push_back(seenBy(packet, player.id));
			told.guild_member_num = Guild::of(player)->members.size();
		}
		return told;
	});
	server.answer<CCMD13512>(
		[](Player &player, const CCMD13512 &asked) { return SCMD13512{send(player, asked.money, asked.num)}; });
	server.answer<CCMD13513>([](Player &player, const CCMD13513 &asked) { return grab(player, asked.red_packet_id); });
	server.answer<CCMD13515>([](Player &player, const CCMD13515 &asked) {
		SCMD13515 told{asked.red_packet_id};
		if(const Purse *its = purseOf(player))
			for(auto &packet : its->packets)
				if(packet.id == asked.red_packet_id)
					for(auto &share : packet.taken)
						told.detail_items.push_back(share.its);
		return told;
	});
});
}

void tellRedPackets(Player &player)
{
	int num = 0;
	if(const Purse *its = purseOf(player))
		num = std::ranges::count_if(
			its->packets, [&](auto &packet) { return seenBy(packet, player.id).state == REDPACKET_STATE_GRABABLE; });
	player.push(SCMD13514{num});
}
