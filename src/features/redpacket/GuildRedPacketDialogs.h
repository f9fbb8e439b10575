#pragma once
#include "net/ObjId.h"
#include "ui/Screen.h"

// The entrance to the guild's red packets.
class GuildRedPacketUI : public Screen<GuildRedPacketUI> {
public:
	static constexpr const char *NAME = "GuildRedPacketUI";
	std::vector<int> onPullData() override;
	void initUI() override;
};

// The rules of the red packets. Their text is in the layout.
class GuildRedPacketAboutUI : public Screen<GuildRedPacketAboutUI> {
public:
	static constexpr const char *NAME = "GuildRedPacketAboutUI";
};

// The members who took a share of a packet, the smallest share first.
class GuildRedPacketDetailUI : public Screen<GuildRedPacketDetailUI> {
public:
	static constexpr const char *NAME = "GuildRedPacketDetailUI";
	explicit GuildRedPacketDetailUI(ObjId packet) : packetId(packet) {}
	std::vector<int> onPullData() override;
	void initUI() override;

private:
	const ObjId packetId;
};

// The player's share of a packet.
class GuildRedPacketResultUI : public Screen<GuildRedPacketResultUI> {
public:
	static constexpr const char *NAME = "GuildRedPacketResultUI";
	explicit GuildRedPacketResultUI(int money) : money(money) {}
	void initUI() override;

private:
	const int money;
};

void showRedPacketIcon(DialogUI &screen);
// Shows the notice mark if there are packets that the player can take a share of.
void updateRedPacketBadge(DialogUI &screen);
