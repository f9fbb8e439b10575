#pragma once
#include "ui/Screen.h"

// The slip on which a member writes how much gold he gives, and for how many.
class GuildRedPacketSendUI : public Screen<GuildRedPacketSendUI> {
public:
	static constexpr const char *NAME = "GuildRedPacketSendUI";
	void initUI() override;
	void refresh() override;

private:
	void send();
};
