/*
 * Lets guild members give gold away in packets that are split into random shares, with a limited
 * time to take one. The live packets of each guild hang on a bot's role and are reached through
 * packetsOfGuild(), which fills them from the members' saved copies on first use. Requests and the
 * bots' tick both end in addPacket() or takeShare(), and these send the changed packet to the
 * guild's members. Payment is checked before a packet is added, and a share's gold is credited
 * only by claimShare().
 */
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Bag.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_13.h"
#include <random>

// Red packets: a member of a guild gives gold, and the other members take shares of it. Bots do both, too.
namespace {
using namespace RedPacketState;
constexpr int SENDS_PER_DAY = 3;
constexpr double PACKET_SECONDS = ONE_DAY_SECONDS;

using Share = std::pair<ObjId, DATA_REDPACKET_DETAIL_ITEM>; // the player who has taken it, and its contents

// The gold of the taken shares and remainingGold always add up to `gold`. While shares are left,
// remainingGold is at least their number, so nobody gets an empty share.
struct Packet {
	ObjId senderId;
	std::string senderName;
	int gold = 0, shares = 0;
	double sendTime = 0;
	int remainingGold = 0;
	std::vector<Share> takenShares;

	double endTime() const { return sendTime + PACKET_SECONDS; }
	bool hasExpired() const { return the<WallClock>().now() > endTime(); }
	int remainingShares() const { return shares - int(takenShares.size()); }
	const Share *shareOf(ObjId player) const // null if the player hasn't taken one
	{
		// The result points into takenShares, so it is only valid until the next share is added.
		const auto it = std::ranges::find(takenShares, player, &Share::first);
		return it == takenShares.end() ? nullptr : &*it;
	}
};

struct GuildPackets {
	std::map<ObjId, Packet> packets; // the oldest first
	double lastTaken = 0, lastSent = 0; // when a bot last took a share, and when bots last gave packets
};

// A copy of the guild's packets that was loaded with a role. It is used when the guild's packets are first needed.
struct SavedPackets {
	GuildPackets copy;
};

// The packets of all guilds on the server, with one id counter for all of them. The fixed seed
// gives the same sequence of random numbers after each start.
struct AllPackets {
	std::map<ObjId, GuildPackets> byGuild;
	std::mt19937 random{23};
	int64_t lastId = 600000;
};

// Packets that were paid for with an item from the bag aren't counted here, so the number stops at
// SENDS_PER_DAY.
struct SentToday {
	int packets = 0;
};

AllPackets &allPackets(GameServer &server)
{
	guilds(server); // creates the bots in guilds. The first one stores the packets of all guilds.
	return server.rolesInAccount(Guild::ACCOUNT).front()->data<AllPackets>();
}

// Takes the saved copies away from all members, so none can be restored a second time. If several
// members have one with packets, the last in the member list wins. The result is empty if nobody
// has one.
GuildPackets restorePackets(const Guild &guild)
{
	GuildPackets restored;
	for(auto &member : guild.members) {
		const auto saved = std::exchange(member.player->data<SavedPackets>(), {});
		if(!saved.copy.packets.empty())
			restored = saved.copy;
	}
	return restored;
}

GuildPackets *packetsOfGuild(Player &player) // null if the player has no guild
{
	const auto guild = Guild::of(player);
	if(!guild)
		return nullptr;

	AllPackets &all = allPackets(player.server);
	// try_emplace() only reports a new entry the first time a guild is asked for, so the saved
	// copies are read once and can't overwrite live packets later.
	const auto [entry, isNew] = all.byGuild.try_emplace(guild->id);
	GuildPackets &guildPackets = entry->second;
	if(isNew) {
		guildPackets = restorePackets(*guild);
		// New ids have to be higher than the restored ones, or addPacket() would replace an old
		// packet. The map is sorted by id, so its last key is the highest.
		if(!guildPackets.packets.empty())
			all.lastId = std::max(all.lastId, guildPackets.packets.rbegin()->first.value());
	}
	return &guildPackets;
}

// Works on a copy, so the live packets of a guild stay as they are whatever the archive does with
// it. For a player without a guild, the result goes to SavedPackets and waits there for
// restorePackets(). `lastTaken` isn't stored, so a bot may take a share right after a restart.
const Kept keptPackets("redPackets", [](Player &player, Archive &archive) {
	const GuildPackets *guildPackets = packetsOfGuild(player);
	GuildPackets copy = guildPackets ? *guildPackets : player.data<SavedPackets>().copy;
	archive(copy.lastSent);
	archive.serializeKeys(copy.packets);
	// The keys have to go through the archive first, because this loop runs over the entries that
	// they create. The order of the fields is the file format.
	for(auto &[id, packet] : copy.packets)
		archive(packet.senderId, packet.senderName, packet.gold, packet.shares, packet.sendTime, packet.remainingGold,
				packet.takenShares);
	if(!guildPackets)
		player.data<SavedPackets>().copy = std::move(copy);
});

const Kept keptToday("redPacketsToday", serializeToday<SentToday, &SentToday::packets>);

// ---------------------------------------------------------------- what the client shows

RedPacketState::Value packetState(const Packet &packet, ObjId viewerId)
{
	// The order matters: a player who has taken a share sees the packet as grabbed even after it
	// has expired or run out, and an expired packet counts as expired even if shares are left.
	if(packet.shareOf(viewerId))
		return REDPACKET_STATE_GRABBED;
	if(packet.hasExpired())
		return REDPACKET_STATE_EXPIRED;
	return packet.remainingShares() > 0 ? REDPACKET_STATE_GRABABLE : REDPACKET_STATE_NOT_GRAB;
}

// The description depends on the viewer, through the state and `my_money`, so it can't be made
// once and shared among players.
DATA_RED_PACKET describePacket(ObjId id, const Packet &packet, ObjId viewerId)
{
	DATA_RED_PACKET info{.id = id,
						 .sender_id = packet.senderId,
						 .sender_name = packet.senderName,
						 .money = packet.gold,
						 .num_limit = packet.shares,
						 .left_num = packet.remainingShares(),
						 .state = packetState(packet, viewerId),
						 .timestamp = int(packet.sendTime),
						 .left_time = std::max(0, int(packet.endTime() - the<WallClock>().now()))};
	if(const Share *ownShare = packet.shareOf(viewerId))
		info.my_money = ownShare->second.gold;
	if(!packet.takenShares.empty()) {
		// If several shares are equally large, max_element() returns the first, so the player who
		// took it earliest is shown.
		const auto &[receiverId, largestShare] =
			*std::ranges::max_element(packet.takenShares, {}, [](auto &share) { return share.second.gold; });
		info.max_money_receiver = largestShare.name;
		info.max_money = largestShare.gold;
	}
	return info;
}

void sendPacketToGuild(Guild &guild, ObjId id, const Packet &packet)
{
	for(auto &member : guild.members) {
		// Members without a line, such as those who are offline, have no connection to push to.
		if(!member.player->line)
			continue;
		member.player->push(RedPacketNews{describePacket(id, packet, member.player->id)});
		sendRedPacketCount(*member.player);
	}
}

RedPacketList listPackets(Player &player)
{
	const int sentPackets = player.dailyData<SentToday>().packets;
	// The subtraction can't go below 0, because sendPacket() no longer counts once the limit is
	// reached.
	RedPacketList reply{.remain_times = uint8_t(SENDS_PER_DAY - sentPackets), .max_times = SENDS_PER_DAY};
	if(const GuildPackets *guildPackets = packetsOfGuild(player)) {
		for(auto &[id, packet] : guildPackets->packets)
			reply.red_packets.push_back(describePacket(id, packet, player.id));
		reply.guild_member_num = Guild::of(player)->members.size();
	}
	return reply;
}

RedPacketShares listShares(Player &player, const RequestRedPacketShares &request)
{
	RedPacketShares reply{request.red_packet_id};
	const GuildPackets *guildPackets = packetsOfGuild(player);
	if(!guildPackets)
		return reply;
	// An unknown id, for example of a packet that updateBots() has deleted, gives an empty list.
	const auto packet = guildPackets->packets.find(request.red_packet_id);
	if(packet != guildPackets->packets.end())
		for(auto &[playerId, share] : packet->second.takenShares)
			reply.detail_items.push_back(share);
	return reply;
}

// ---------------------------------------------------------------- giving packets

void addPacket(Player &sender, int gold, int shares)
{
	// The sender must be in a guild. This call also has to come before the new id is drawn,
	// because restoring a guild's packets can raise `lastId`. Rising ids keep the map sorted by
	// age.
	auto &packets = packetsOfGuild(sender)->packets;
	const ObjId id(++allPackets(sender.server).lastId);
	packets[id] = {.senderId = sender.id,
				   .senderName = sender.role.ga.name,
				   .gold = gold,
				   .shares = shares,
				   .sendTime = the<WallClock>().now(),
				   .remainingGold = gold};
	sendPacketToGuild(*Guild::of(sender), id, packets[id]);
}

RedPacketSent sendPacket(Player &player, const SendRedPacket &request)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NO_PACKET_LEFT, INVALID_GOLD, INVALID_SHARES, NOT_IN_GUILD };
	constexpr int MAX_SHARES = 100, MAX_GOLD = 10000;
	constexpr int PACKET_ITEM = 91260001; // goods id

	if(!Guild::of(player))
		return {NOT_IN_GUILD};
	int &sentPackets = player.dailyData<SentToday>().packets;
	const bool needsItem = sentPackets >= SENDS_PER_DAY; // beyond the daily limit, a packet from the bag is needed
	if(needsItem && !player.data<Bag>().count(PACKET_ITEM))
		return {NO_PACKET_LEFT};
	if(request.num < 1 || request.num > MAX_SHARES)
		return {INVALID_SHARES};
	// Each share needs at least one gold, so 10 shares can't be sent with 9 gold. takeShare()
	// relies on this.
	if(request.money < request.num || request.money > MAX_GOLD)
		return {INVALID_GOLD};
	// Paying comes after all the other checks, so a refused request costs nothing. The item is
	// taken and the daily count raised only once the gold is paid.
	if(!pay(player, RewardType::eGold, request.money))
		return {NO_GOLD};

	if(needsItem)
		takeFromBag(player, PACKET_ITEM, 1);
	else
		sentPackets++;
	addPacket(player, request.money, request.num);
	return {};
}

// ---------------------------------------------------------------- taking shares

// Returns the gold in the share. It is random, but at least one gold is left for each of the remaining shares.
int takeShare(Player &player, ObjId packetId, Packet &packet)
{
	// The packet must have a share left. The last share gets all the remaining gold, so nothing is
	// lost by rounding.
	const int laterShares = packet.remainingShares() - 1;
	int gold = packet.remainingGold;
	if(laterShares > 0) {
		const int twiceTheAverage = 2 * packet.remainingGold / (laterShares + 1);
		// With 100 gold and 10 shares left, the limit is the smaller of 100 - 9 = 91 and 2 * 100 /
		// 10 = 20, so the share is 1 to 20. The lower bound of 1 keeps the range valid for the
		// distribution.
		const int maxGold = std::max(1, std::min(packet.remainingGold - laterShares, twiceTheAverage));
		gold = std::uniform_int_distribution(1, maxGold)(allPackets(player.server).random);
	}
	packet.remainingGold -= gold;
	packet.takenShares.push_back({player.id, {player.role.ga.name, gold, int(the<WallClock>().now())}});
	sendPacketToGuild(*Guild::of(player), packetId, packet);
	return gold;
}

RedPacketShareClaimed claimShare(Player &player, const ClaimRedPacketShare &request)
{
	enum Refusal : uint8_t { NO_SHARE_LEFT = 1, ALREADY_CLAIMED, EXPIRED, NOT_IN_GUILD = 5 };
	const ObjId id = request.red_packet_id;
	GuildPackets *guildPackets = packetsOfGuild(player);
	if(!guildPackets)
		return {NOT_IN_GUILD, id};
	const auto entry = guildPackets->packets.find(id);
	// A packet that was deleted gets the same answer as one that has expired, since the client may
	// still show it.
	if(entry == guildPackets->packets.end() || entry->second.hasExpired())
		return {EXPIRED, id};
	Packet &packet = entry->second;
	if(packet.shareOf(player.id))
		return {ALREADY_CLAIMED, id};
	if(packet.remainingShares() <= 0)
		return {NO_SHARE_LEFT, id};

	// takeShare() only does the packet's bookkeeping, so the gold is credited here. Shares that
	// bots take are credited to nobody.
	const int gold = takeShare(player, id, packet);
	giveRewards(player, {{RewardType::eGold, gold}});
	return {0, id, gold};
}

// ---------------------------------------------------------------- bots

// Bots leave one share of each packet for the player.
void letBotTakeShare(Player &player, Guild &guild, GuildPackets &guildPackets)
{
	// Takes at most one share per call, from the oldest packet that allows it. Once the player has
	// a share, nothing is held back and bots may take the last one.
	for(auto &[id, packet] : guildPackets.packets) {
		const int sharesForPlayer = packet.shareOf(player.id) ? 0 : 1;
		if(packet.hasExpired() || packet.remainingShares() <= sharesForPlayer)
			continue;
		for(auto &member : guild.members) {
			const bool isBot = !isHuman(*member.player);
			if(isBot && member.player->id != packet.senderId && !packet.shareOf(member.player->id)) {
				takeShare(*member.player, id, packet);
				return;
			}
		}
	}
}

// All officers among the bots give a packet.
void letBotsSendPackets(Guild &guild)
{
	constexpr int GOLD_BY_POST[] = {248, 188, 128}; // the chief first
	constexpr int SHARES = 10;
	// Positions count from 1: the chief gives 248 gold, position 3 gives 128, and position 4 or
	// higher gives nothing.
	for(auto &member : guild.members)
		if(!isHuman(*member.player) && member.position <= std::ssize(GOLD_BY_POST))
			addPacket(*member.player, GOLD_BY_POST[member.position - 1], SHARES);
}

// Runs in the tick of each player, but both times belong to the guild, so bots don't act more
// often when several members are online. A guild without saved times starts at 0, so its bots act
// at once.
void updateBots(Player &player)
{
	constexpr double TAKE_INTERVAL = 5, SEND_INTERVAL = 1800; // seconds
	const auto guild = Guild::of(player);
	if(!guild)
		return;

	GuildPackets &guildPackets = *packetsOfGuild(player);
	const double now = the<WallClock>().now();
	if(now > guildPackets.lastSent + SEND_INTERVAL) {
		guildPackets.lastSent = now;
		// Delete old packets, because one message has to hold the list of all.
		std::erase_if(guildPackets.packets,
					  [now](auto &entry) { return now > entry.second.endTime() + PACKET_SECONDS; });
		letBotsSendPackets(*guild);
	}
	if(now > guildPackets.lastTaken + TAKE_INTERVAL) {
		guildPackets.lastTaken = now;
		letBotTakeShare(player, *guild, guildPackets);
	}
}

const Feature redPackets([](GameServer &server) {
	server.callOnPlayerTick(updateBots);
	answerAndUpdateDaily<RequestRedPackets>(server, listPackets);
	server.answer<RequestRedPacketShares>(listShares);
	server.answer<SendRedPacket>(sendPacket);
	server.answer<ClaimRedPacketShare>(claimShare);
});
}

// Counts only packets from which this player can still take a share. Without a guild it sends 0.
void sendRedPacketCount(Player &player)
{
	int count = 0;
	if(const GuildPackets *guildPackets = packetsOfGuild(player))
		count = std::ranges::count_if(guildPackets->packets, [&](auto &entry) {
			return packetState(entry.second, player.id) == REDPACKET_STATE_GRABABLE;
		});
	player.push(AvailableRedPacketCount{count});
}
