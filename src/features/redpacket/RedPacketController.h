#pragma once
#include "core/Event.h"
#include "net/messages/pt_13.h"
#include <map>

inline constexpr EventName<> ON_RED_PACKET_INFO_UPDATE{"ON_RED_PACKET_INFO_UPDATE"}; // a packet is new or has changed
inline constexpr EventName<> ON_AVAILABLE_REDPACKET_NUM_UPDATE{"ON_AVAILABLE_REDPACKET_NUM_UPDATE"};

// Red packets: gold that a guild member gives to the others. The server decides who gets how much.
class RedPacketController {
public:
	static constexpr int GOOD_ID = 91260001; // goods whose icon stands for red packets
	using Packets = std::vector<DATA_RED_PACKET>; // the newest first

	void start();

	void query_info();
	void send_red_packet(int money, int shareCount);
	void grab_red_packet(ObjId packetId);
	void query_detail(ObjId packetId);

	Packets get_red_packets_by_state(int state) const;
	Packets get_alreadygrab_redpackets() const; // taken or missed by the player
	Packets get_redpackets_sent_by_me() const; // only those that haven't expired
	std::vector<DATA_REDPACKET_DETAIL_ITEM> get_redpacket_detail(ObjId packetId) const;
	// Packets that the player can still send today without using one from his bag.
	int remainTimes() const { return remain_times; }
	int getFreePacketsPerDay() const { return max_times; }
	int get_guild_member_num() const { return guild_member_num; }
	int get_available_redpacket_num() const { return availablePackets; }

private:
	template <class Test> Packets findPackets(Test condition) const;

	std::map<ObjId, DATA_RED_PACKET> packets;
	std::map<ObjId, std::vector<DATA_REDPACKET_DETAIL_ITEM>> details;
	int remain_times = 0, max_times = 0, guild_member_num = 0;
	int availablePackets = 0;
};

RedPacketController &redPackets(); // short for the<RedPacketController>()
