/*
 * Shows the red packets of the chosen tab and the details of the selected one. Both a tab click
 * and ON_RED_PACKET_INFO_UPDATE lead to showTab, which reloads the rows from RedPacketController
 * and clicks the first. That click reaches selectPacket, which fills the details and keeps the
 * packet's id. The buttons for grabbing and for the shares work from this id alone, so they don't
 * depend on the list's rows.
 */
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
// The values are the tab numbers that showTab receives, so they start at 1 and follow the order of
// the tabs in initUI.
enum PacketTab { AVAILABLE_PACKETS = 1, OPENED_PACKETS, OWN_PACKETS };

RedPacketController::Packets getPacketsForTab(int tab)
{
	switch(tab) {
	case AVAILABLE_PACKETS: return redPackets().get_red_packets_by_state(REDPACKET_STATE_GRABABLE);
	case OPENED_PACKETS: return redPackets().get_alreadygrab_redpackets();
	default: return redPackets().get_redpackets_sent_by_me();
	}
}

void renderPacket(ListItem &cell, const DATA_RED_PACKET &packet)
{
	constexpr Size ICON_SIZE{68, 68};
	const bool isGrabbable = packet.state == REDPACKET_STATE_GRABABLE;
	Layout &form = cell.load("ui/lianmenghongbao_list_item");
	form.node<Panel>("sprRow").setFrame(isGrabbable ? "packet_row.png" : "packet_row_open.png");
	form.node<Panel>("selectionBox").setFrame(isGrabbable ? "packet_row_on.png" : "packet_row_open_on.png");
	cell.selectedBox = form.find("selectionBox");
	form.node("nodeIcon").add(createGood(RedPacketController::GOOD_ID, ICON_SIZE));
	// The token marks only packets the player took a share of. Missed ones get the same opened row
	// without it.
	form.node("sprToken").setVisible(packet.state == REDPACKET_STATE_GRABBED);

	const char *description = isGrabbable ? "redpacket.desc_grabbable" : "redpacket.desc_not_grabbable";
	form.node<Label>("ttfDesc").setText(text(description, packet.sender_name, packet.money));
}
}

std::vector<int> GuildRedPacketListUI::onPullData()
{
	redPackets().query_info();
	return replyCommandNumbers<RedPacketList>();
}

void GuildRedPacketListUI::initUI()
{
	constexpr int ROWS = 4;
	packets = &List<DATA_RED_PACKET>::createIn(node("nodeRedPacketList"),
											   {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	packets->renderItemHandler = renderPacket;
	packets->clickItemHandler = [this](const DATA_RED_PACKET &packet, ListTap tap) {
		// showTab clicks the first row by itself, and that must not make a sound.
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		selectPacket(&packet);
	};

	onButton("menuItemGrabRedPacket", [this] {
		// An id of 0 means that nothing is selected, and then the button does nothing.
		if(selectedPacket)
			redPackets().grab_red_packet(selectedPacket);
	});
	onButton("menuItemShowDetail", [this] {
		if(selectedPacket)
			GuildRedPacketDetailUI::showDlg(selectedPacket);
	});

	// News about a single packet reloads the whole tab, which also returns to the first page and
	// the first packet.
	keepSubscription(the<Event>().Register(ON_RED_PACKET_INFO_UPDATE, [this] { showTab(tabs.get_cur_tab()); }));
	keepSubscription(the<Event>().Register(ON_AVAILABLE_REDPACKET_NUM_UPDATE, [this] { updateRedPacketBadge(*this); }));
	updateRedPacketBadge(*this);
	showRedPacketIcon(*this);

	// The tabs come after the list because their handler calls showTab, which uses `packets`.
	tabs = Tab({.items = nodes<MenuItem>({"Tab1", "Tab2", "Tab3"}),
				.labels = nodes<Label>({"ttfTab1", "ttfTab2", "ttfTab3"}),
				.clickHandler = [this](int tab, int) { showTab(tab); }});
}

void GuildRedPacketListUI::showTab(int tab)
{
	// Clears the details first. In an empty tab there is no row to click, so they stay cleared
	// instead of showing a packet of the previous tab.
	selectPacket(nullptr);
	// Rows count from 1, so 0 stands for no row.
	packets->set_selected_item(0);
	packets->set_data(getPacketsForTab(tab));
	packets->set_page(1);
	packets->click_item(1);
}

void GuildRedPacketListUI::selectPacket(const DATA_RED_PACKET *packet)
{
	const bool hasSelection = packet != nullptr;
	// Without a selection, an empty packet takes its place, so the labels below need no special
	// case and the old values disappear.
	const DATA_RED_PACKET shownPacket = hasSelection ? *packet : DATA_RED_PACKET{};
	selectedPacket = shownPacket.id;

	std::string timeLeft;
	if(hasSelection) {
		// 93780 seconds become 1 day, 2 hours and 3 minutes. The text isn't counted down; it
		// changes when a packet is selected again.
		const auto time = seconds_to_DHMS(shownPacket.left_time);
		timeLeft = text("redpacket.left_time", time.days, time.hours, time.minutes);
	}
	node<Label>("ttfMyMoney").setText(std::to_string(shownPacket.my_money));
	node<Label>("ttfMaxReceiverNum").setText(std::to_string(shownPacket.max_money));
	node<Label>("ttfMaxReceiverName").setText(shownPacket.max_money_receiver);
	node<Label>("ttfTotalNum").setText(std::to_string(shownPacket.num_limit));
	node<Label>("ttfTotalGold").setText(std::to_string(shownPacket.money));
	node<Label>("ttfLeftNum").setText(std::to_string(shownPacket.left_num));
	node<Label>("ttfLeftTime").setText(timeLeft);

	// A packet without shares left counts as opened even if its state is still grabable, so the
	// player gets the detail button.
	const bool isGrabbable = shownPacket.state == REDPACKET_STATE_GRABABLE && shownPacket.left_num > 0;
	// Needs hasSelection, as the empty packet isn't grabbable either. With nothing selected, the
	// sealed picture and a disabled grab button are shown.
	const bool isOpened = hasSelection && !isGrabbable;
	node("btnGrab").setVisible(!isOpened);
	node<MenuItem>("btnGrab").setEnabled(isGrabbable);
	node("btnDetail").setVisible(isOpened);
	node("sprSealed").setVisible(!isOpened);
	node("sprOpen").setVisible(isOpened);
}
