#include "features/redpacket/GuildRedPacketListUI.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Label.h"
#include "features/redpacket/GuildRedPacketDialogs.h"
#include "features/redpacket/RedPacketController.h"
#include "ui/Formats.h"
#include "ui/Icons.h"

using enum RedPacketState::Value;

namespace {
constexpr Size ICON{68, 68};

RedPacketController::Packets getPacketsForTab(int tab)
{
	switch(tab) {
	case 1: return redPackets().get_red_packets_by_state(REDPACKET_STATE_GRABABLE);
	case 2: return redPackets().get_alreadygrab_redpackets();
	default: return redPackets().get_redpackets_sent_by_me();
	}
}

void renderPacket(ListItem &cell, const DATA_RED_PACKET &packet)
{
	const bool waits = packet.state == REDPACKET_STATE_GRABABLE;
	Layout &form = cell.load("ui/lianmenghongbao_list_item");
	form.node<Panel>("sprRow").setFrame(waits ? "packet_row.png" : "packet_row_open.png");
	form.node<Panel>("selectionBox").setFrame(waits ? "packet_row_on.png" : "packet_row_open_on.png");
	cell.selectedBox = form.find("selectionBox");
	form.node("nodeIcon").add(createGood(RedPacketController::GOOD_ID, ICON));
	form.node("sprToken").setVisible(packet.state == REDPACKET_STATE_GRABBED);
	form.node<Label>("ttfDesc").setText(
		text(waits ? "redpacket.desc_grabbable" : "redpacket.desc_not_grabbable", packet.sender_name, packet.money));
}
}

std::vector<int> GuildRedPacketListUI::onPullData()
{
	redPackets().query_info();
	return replyCommandNumbers<SCMD13510>();
}

void GuildRedPacketListUI::initUI()
{
	constexpr int ROWS = 4;
	packets = &List<DATA_RED_PACKET>::createIn(node("nodeRedPacketList"),
											   {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	packets->renderItemHandler = renderPacket;
	packets->clickItemHandler = [this](const DATA_RED_PACKET &packet, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		selectPacket(&packet);
	};
	onButton("menuItemGrabRedPacket", [this] {
		if(selectedPacket)
			redPackets().grab_red_packet(selectedPacket);
	});
	onButton("menuItemShowDetail", [this] {
		if(selectedPacket)
			GuildRedPacketDetailUI::showDlg(selectedPacket);
	});
	keepSubscription(the<Event>().Register(ON_RED_PACKET_INFO_UPDATE, [this] { showTab(tabs.get_cur_tab()); }));
	keepSubscription(the<Event>().Register(ON_AVAILABLE_REDPACKET_NUM_UPDATE, [this] { updateRedPacketBadge(*this); }));
	updateRedPacketBadge(*this);
	showRedPacketIcon(*this);
	tabs = Tab({.items = nodes<MenuItem>({"Tab1", "Tab2", "Tab3"}),
				.labels = nodes<Label>({"ttfTab1", "ttfTab2", "ttfTab3"}),
				.clickHandler = [this](int tab, int) { showTab(tab); }});
}

void GuildRedPacketListUI::showTab(int tab)
{
	selectPacket(nullptr);
	packets->set_selected_item(0);
	packets->set_data(getPacketsForTab(tab));
	packets->set_page(1);
	packets->click_item(1);
}

void GuildRedPacketListUI::selectPacket(const DATA_RED_PACKET *packet)
{
	const DATA_RED_PACKET its = packet ? *packet : DATA_RED_PACKET{};
	selectedPacket = its.id;
	const auto time = seconds_to_DHMS(its.left_time);
	const std::pair<const char *, std::string> texts[] = {
		{"ttfMyMoney", std::to_string(its.my_money)},
		{"ttfMaxReceiverNum", std::to_string(its.max_money)},
		{"ttfMaxReceiverName", its.max_money_receiver},
		{"ttfTotalNum", std::to_string(its.num_limit)},
		{"ttfTotalGold", std::to_string(its.money)},
		{"ttfLeftNum", std::to_string(its.left_num)},
		{"ttfLeftTime", packet ? text("redpacket.left_time", time.days, time.hours, time.minutes) : ""}};
	for(auto &[label, words] : texts)
		node<Label>(label).setText(words);
	const bool grabable = its.state == REDPACKET_STATE_GRABABLE && its.left_num > 0;
	node("btnGrab").setVisible(grabable || !packet);
	node<MenuItem>("btnGrab").setEnabled(grabable);
	node("btnDetail").setVisible(packet && !grabable);
	node("sprSealed").setVisible(grabable || !packet);
	node("sprOpen").setVisible(packet && !grabable);
}
