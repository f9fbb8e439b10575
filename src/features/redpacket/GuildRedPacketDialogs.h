#pragma once
#include "net/ObjId.h"
#include "ui/Screen.h"

// The tree where the guild's red packets hang.
class GuildRedPacketUI : public Screen<GuildRedPacketUI> {
public:
	static constexpr const char *NAME = "GuildRedPacketUI";
	std::vector<int> onPullData() override;
	void initUI() override;
};

// The rules, which stand in its layout.
class GuildRedPacketAboutUI : public Screen<GuildRedPacketAboutUI> {
public:
	static constexpr const char *NAME = "GuildRedPacketAboutUI";
};

// Who got which share of a packet, the smallest first.
class GuildRedPacketDetailUI : public Screen<GuildRedPacketDetailUI> {
public:
	static constexpr const char *NAME = "GuildRedPacketDetailUI";
	explicit GuildRedPacketDetailUI(ObjId packet) : packet(packet) {}
	std::vector<int> onPullData() override;
	void initUI() override;

private:
	const ObjId packet;
};

// The player's share.
class GuildRedPacketResultUI : public Screen<GuildRedPacketResultUI> {
public:
	static constexpr const char *NAME = "GuildRedPacketResultUI";
	explicit GuildRedPacketResultUI(int money) : money(money) {}
	void initUI() override;

private:
	const int money;
};

void showPacketIcon(DialogUI &screen);
void showPacketNotice(DialogUI &screen); // the mark while some wait for the player
