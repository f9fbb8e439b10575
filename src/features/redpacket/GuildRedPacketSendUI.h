#pragma once
#include "ui/Screen.h"

// Sends a red packet. The player enters the gold and the number of shares.
class GuildRedPacketSendUI : public Screen<GuildRedPacketSendUI> {
public:
	static constexpr const char *NAME = "GuildRedPacketSendUI";
	void initUI() override;
	void refresh() override;

private:
	void sendPacket();
};
