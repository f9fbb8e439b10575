#pragma once
#include "net/messages/pt_13.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

// The guild's red packets in three tabs: available ones, those that are taken or missed, and the player's own. The
// chosen packet is shown beside the list.
class GuildRedPacketListUI : public Screen<GuildRedPacketListUI> {
public:
	static constexpr const char *NAME = "GuildRedPacketListUI";

	std::vector<int> onPullData() override;
	void initUI() override;

private:
	void showTab(int tab);
	void selectPacket(const DATA_RED_PACKET *packet); // null selects nothing

	List<DATA_RED_PACKET> *packets = nullptr;
	Tab tabs;
	ObjId selectedPacket; // 0 for none
};
