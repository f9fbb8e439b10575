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
constexpr double PACKET_SECONDS = ONE_DAY_SECONDS, BOT_TAKE_INTERVAL = 5, BOT_SEND_INTERVAL = 1800; // seconds

struct Share {
	ObjId player;
	DATA_REDPACKET_DETAIL_ITEM details;
};

struct Packet {
	ObjId id;
	Player *sender;
	int money, shares;
	double sent;
	int remainingGold = money;
	std::vector<Share> takenShares = {};

	bool expired() const { return the<WallClock>().now() > sent + PACKET_SECONDS; }
	bool empty() const { return std::ssize(takenShares) >= shares; }
	const Share *shareOf(ObjId player) const
	{
		const auto it = std::ranges::find(takenShares, player, &Share::player);
		return it == takenShares.end() ? nullptr : &*it;
	}
};

struct GuildPackets {
	std::vector<Packet> packets;
	double lastTaken = 0, lastSent = 0; // when a bot last took a share, and when bots last gave packets
};

struct AllPackets {
	std::map<ObjId, GuildPackets> byGuild;
	std::mt19937 random{23};
	int lastId = 0;
};

struct SentToday {
	int times = 0;
};

AllPackets &allPackets(GameServer &server)
{
	guilds(server);
	return server.rolesInAccount(Guild::ACCOUNT).front()->data<AllPackets>();
}

GuildPackets *packetsOfGuild(Player &player)
{
	const auto guild = Guild::of(player);
	return guild ? &allPackets(player.server).byGuild[guild->id] : nullptr;
}

DATA_RED_PACKET describeFor(const Packet &packet, ObjId viewerId)
{
	const Share *own = packet.shareOf(viewerId);
	const auto best = std::ranges::max_element(packet.takenShares, {}, [](auto &share) { return share.details.gold; });
	const bool any = best != packet.takenShares.end();
	return {.id = packet.id,
			.sender_id = packet.sender->id,
			.sender_name = packet.sender->role.ga.name,
			.money = packet.money,
			.num_limit = packet.shares,
			.max_money_receiver = any ? best->details.name : "",
			.max_money = any ? best->details.gold : 0,
			.my_money = own ? own->details.gold : 0,
			.left_num = packet.shares - int(packet.takenShares.size()),
			.state = own				? REDPACKET_STATE_GRABBED
					 : packet.expired() ? REDPACKET_STATE_EXPIRED
					 : packet.empty()	? REDPACKET_STATE_NOT_GRAB
										: REDPACKET_STATE_GRABABLE,
			.timestamp = int(packet.sent),
			.left_time = std::max(0, int(packet.sent + PACKET_SECONDS - the<WallClock>().now()))};
}

void sendPacketToGuild(Guild &guild, const Packet &packet)
{
	for(auto &member : guild.members)
		if(member.player->line) {
			member.player->push(RedPacketNews{describeFor(packet, member.player->id)});
			sendRedPacketCount(*member.player);
		}
}

void addPacket(Player &sender, int money, int shares)
{
	auto &all = allPackets(sender.server);
	auto &packets = packetsOfGuild(sender)->packets;
	packets.push_back({ObjId(600000 + ++all.lastId), &sender, money, shares, the<WallClock>().now()});
	sendPacketToGuild(*Guild::of(sender), packets.back());
}

// The size of the share is random, but at least one gold is left for each of the remaining shares.
int takeShare(Player &player, Packet &packet)
{
	const int laterShares = packet.shares - packet.takenShares.size() - 1;
	const int max =
		std::max(1, std::min(packet.remainingGold - laterShares, 2 * packet.remainingGold / (laterShares + 1)));
	const int gold =
		laterShares ? std::uniform_int_distribution(1, max)(allPackets(player.server).random) : packet.remainingGold;
	packet.remainingGold -= gold;
	packet.takenShares.push_back({player.id, {player.role.ga.name, gold, int(the<WallClock>().now())}});
	sendPacketToGuild(*Guild::of(player), packet);
	return gold;
}

uint8_t sendPacket(Player &player, int money, int shares)
{
	if(!Guild::of(player))
		return OUTSIDE;
	int &sent = player.dailyData<SentToday>().times;
	const bool needsItem = sent >= SENDS_A_DAY; // beyond the daily limit, a packet from the bag is needed
	if(needsItem && !player.data<Bag>().count(PACKET))
		return NO_TIMES;
	if(shares < 1 || shares > MOST_SHARES)
		return BAD_SHARES;
	if(money < shares || money > MOST_GOLD)
		return BAD_SUM;
	if(!pay(player, RewardType::eGold, money))
		return NO_GOLD;
	needsItem ? void(takeFromBag(player, PACKET, 1)) : void(sent++);
	addPacket(player, money, shares);
	return 0;
}

RedPacketShareClaimed grabShare(Player &player, ObjId id)
{
	GuildPackets *guildPackets = packetsOfGuild(player);
	if(!guildPackets)
		return {NO_GUILD, id};
	const auto packet = std::ranges::find(guildPackets->packets, id, &Packet::id);
	if(packet == guildPackets->packets.end() || packet->expired())
		return {EXPIRED, id};
	if(packet->shareOf(player.id))
		return {HAS_SHARE, id};
	if(packet->empty())
		return {ALL_GONE, id};
	const int gold = takeShare(player, *packet);
	giveRewards(player, {{RewardType::eGold, gold}});
	return {0, id, gold};
}

// Bots leave one share of each packet for the player.
void letBotTakeShare(Player &player, Guild &guild, GuildPackets &guildPackets)
{
	for(auto &packet : guildPackets.packets) {
		const int free = packet.shares - packet.takenShares.size() - !packet.shareOf(player.id);
		if(packet.expired() || free <= 0)
			continue;
		for(auto &member : guild.members)
			if(!isHuman(*member.player) && member.player != packet.sender && !packet.shareOf(member.player->id))
				return void(takeShare(*member.player, packet));
	}
}

void updateBots(Player &player)
{
	const auto guild = Guild::of(player);
	if(!guild)
		return;
	GuildPackets &guildPackets = *packetsOfGuild(player);
	const double now = the<WallClock>().now();
	if(now > guildPackets.lastSent + BOT_SEND_INTERVAL) {
		guildPackets.lastSent = now;
		// Delete old packets, because one message has to hold the list of all.
		std::erase_if(guildPackets.packets, [now](auto &it) { return now > it.sent + 2 * PACKET_SECONDS; });
		for(auto &member : guild->members)
			if(!isHuman(*member.player) && member.position <= 3)
				addPacket(*member.player, 60 * (5 - member.position) + 8, 10);
	}
	if(now > guildPackets.lastTaken + BOT_TAKE_INTERVAL) {
		guildPackets.lastTaken = now;
		letBotTakeShare(player, *guild, guildPackets);
	}
}

const Feature redPackets([](GameServer &server) {
	server.callOnPlayerTick(updateBots);
	answerAndUpdateDaily<RequestRedPackets>(server, [](Player &player) {
		const int sent = player.dailyData<SentToday>().times;
		RedPacketList told{.remain_times = uint8_t(SENDS_A_DAY - sent), .max_times = SENDS_A_DAY};
		if(const GuildPackets *its = packetsOfGuild(player)) {
			for(auto &packet : its->packets)
				told.red_packets.push_back(describeFor(packet, player.id));
			told.guild_member_num = Guild::of(player)->members.size();
		}
		return told;
	});
	server.answer<SendRedPacket>([](Player &player, const SendRedPacket &asked) {
		return RedPacketSent{sendPacket(player, asked.money, asked.num)};
	});
	server.answer<ClaimRedPacketShare>(
		[](Player &player, const ClaimRedPacketShare &asked) { return grabShare(player, asked.red_packet_id); });
	server.answer<RequestRedPacketShares>([](Player &player, const RequestRedPacketShares &asked) {
		RedPacketShares told{asked.red_packet_id};
		if(const GuildPackets *its = packetsOfGuild(player))
			for(auto &packet : its->packets)
				if(packet.id == asked.red_packet_id)
					for(auto &share : packet.takenShares)
						told.detail_items.push_back(share.details);
		return told;
	});
});
}

void sendRedPacketCount(Player &player)
{
	int num = 0;
	if(const GuildPackets *guildPackets = packetsOfGuild(player))
		num = std::ranges::count_if(guildPackets->packets, [&](auto &packet) {
			return describeFor(packet, player.id).state == REDPACKET_STATE_GRABABLE;
		});
	player.push(AvailableRedPacketCount{num});
}
