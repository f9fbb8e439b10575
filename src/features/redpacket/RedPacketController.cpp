/*
 * Keeps the client's copy of the guild's red packets and turns the server's messages into state,
 * events and dialogs. start registers the handlers, which are what fills the packets, counters and
 * shares. The request methods only send; their results arrive later in those handlers, so start
 * has to come first. The getters return copies, which stay valid when a new list replaces the
 * stored packets.
 */
#include "features/redpacket/RedPacketController.h"
#include "core/MultiLang.h"
#include "features/redpacket/GuildRedPacketDialogs.h"
#include "features/redpacket/GuildRedPacketListUI.h"
#include "features/redpacket/GuildRedPacketSendUI.h"
#include "features/role/RoleController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"

using enum RedPacketState::Value;

void RedPacketController::start()
{
	auto &screens = the<Screens>();
	screens.registerScreen<GuildRedPacketUI>();
	screens.registerScreen<GuildRedPacketListUI>();
	the<Functions>().registerCallbacks(TownOffer::RedPacket, {.timesLeft = [this] { return availablePackets; }});

	auto &socket = the<GameSocket>();
	socket.on<RedPacketList>([this](const RedPacketList &reply) {
		// The reply is the full list, so packets that the server no longer names have to go. No
		// event is triggered here: the screens name RedPacketList as a reply they depend on.
		packets.clear();
		for(auto &packet : reply.red_packets)
			packets[packet.id] = packet;
		remain_times = reply.remain_times;
		max_times = reply.max_times;
		guild_member_num = reply.guild_member_num;
	});
	socket.on<RedPacketNews>([this](const RedPacketNews &update) {
		// Adds the packet or overwrites the one with the same id. The event then makes an open
		// list screen reload its tab.
		packets[update.red_packet.id] = update.red_packet;
		the<Event>().Trigger(ON_RED_PACKET_INFO_UPDATE);
	});

	socket.on<RedPacketSent>([this](const RedPacketSent &reply) {
		if(!reportResult(reply))
			return;
		// Counts down locally instead of asking for the list again. The bound keeps packets from
		// the bag from pushing the count to -1.
		remain_times = std::max(0, remain_times - 1); // once this is 0, sending uses a packet from the player's bag
		GuildRedPacketSendUI::closeDlg();
		showMsg(text("redpacket.send_success"));
	});
	socket.on<RedPacketShareClaimed>([](const RedPacketShareClaimed &reply) {
		if(!reportResult(reply))
			return;
		// If the dialog can't be shown, a message tells the player about the gold instead.
		const bool isScreenShown = GuildRedPacketResultUI::showDlg(reply.money);
		if(!isScreenShown)
			showRewardMsg({{RewardType::eGold, reply.money}});
	});

	socket.on<AvailableRedPacketCount>([this](const AvailableRedPacketCount &update) {
		// Must be stored before the events, since their listeners read the count from this
		// controller.
		availablePackets = update.num;
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
		the<Event>().Trigger(ON_AVAILABLE_REDPACKET_NUM_UPDATE);
		the<Event>().Trigger(ON_MAINUI_MISC_INFO_CHANGE);
	});
	socket.on<RedPacketShares>(
		[this](const RedPacketShares &reply) { details[reply.red_packet_id] = reply.detail_items; });
}

void RedPacketController::query_info()
{
	the<GameSocket>().send(RequestRedPackets{});
}
void RedPacketController::send_red_packet(int money, int shareCount)
{
	// Sending and claiming change something on the server, so they use sendUnlessRepeated, unlike
	// the plain queries.
	the<GameSocket>().sendUnlessRepeated(SendRedPacket{money, shareCount});
}
void RedPacketController::grab_red_packet(ObjId packetId)
{
	the<GameSocket>().sendUnlessRepeated(ClaimRedPacketShare{packetId});
}
void RedPacketController::query_detail(ObjId packetId)
{
	the<GameSocket>().send(RequestRedPacketShares{packetId});
}

template <class Test> RedPacketController::Packets RedPacketController::findPackets(Test condition) const
{
	Packets foundPackets;
	for(auto &[id, packet] : packets)
		if(condition(packet))
			foundPackets.push_back(packet);
	// The map yields packets by id, and the stable sort keeps that order for equal times. Ids 1, 2
	// and 3 with the timestamps 5, 9 and 5 come out as 2, 1, 3.
	std::ranges::stable_sort(foundPackets, std::greater(), &DATA_RED_PACKET::timestamp);
	return foundPackets;
}

RedPacketController::Packets RedPacketController::get_red_packets_by_state(int state) const
{
	return findPackets([state](auto &packet) { return packet.state == state; });
}

RedPacketController::Packets RedPacketController::get_alreadygrab_redpackets() const
{
	// Other states, such as expired, don't appear here.
	return findPackets([](auto &packet) {
		return packet.state == REDPACKET_STATE_GRABBED || packet.state == REDPACKET_STATE_NOT_GRAB;
	});
}

RedPacketController::Packets RedPacketController::get_redpackets_sent_by_me() const
{
	const ObjId playerId = the<RoleController>().getRoleID();
	return findPackets(
		[playerId](auto &packet) { return packet.sender_id == playerId && packet.state != REDPACKET_STATE_EXPIRED; });
}

std::vector<DATA_REDPACKET_DETAIL_ITEM> RedPacketController::get_redpacket_detail(ObjId packetId) const
{
	// Uses find because operator[] would insert an entry and isn't available in a const method. An
	// empty result can also mean that the shares haven't arrived yet.
	const auto it = details.find(packetId);
	return it == details.end() ? std::vector<DATA_REDPACKET_DETAIL_ITEM>() : it->second;
}

RedPacketController &redPackets()
{
	return the<RedPacketController>();
}
