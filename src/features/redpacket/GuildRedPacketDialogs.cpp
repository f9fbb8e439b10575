/*
 * Fills the smaller red packet dialogs: the entrance, the shares of one packet and the player's
 * own result. The first two request their data in onPullData and read it from RedPacketController,
 * while the result gets its amount through the constructor. The icon and badge functions also
 * serve the list screen.
 */
#include "features/redpacket/GuildRedPacketDialogs.h"
#include "core/MultiLang.h"
#include "core/WallClock.h"
#include "features/redpacket/GuildRedPacketListUI.h"
#include "features/redpacket/GuildRedPacketSendUI.h"
#include "features/redpacket/RedPacketController.h"
#include "features/role/RoleController.h"
#include "ui/Icons.h"

namespace {
void renderShare(ListItem &cell, const DATA_REDPACKET_DETAIL_ITEM &share, int largestShare)
{
	Layout &form = cell.load("ui/lianmenghongbao_detail_item");
	// The player's own share is recognised by his name.
	form.node("sprSelf").setVisible(share.name == the<RoleController>().get_name());
	form.node<Label>("ttfName").setText(share.name);

	// The bar shows the size of the share. The number stands beside it.
	constexpr float MIN_WIDTH = 26, MAX_WIDTH = 156, GAP = 8;
	// With a largest share of 200, a share of 50 gets 26 + 130 * 50 / 200 = 58.5, and the largest
	// gets the full 156. The lower bound of 1 prevents a division by zero.
	const float width = MIN_WIDTH + (MAX_WIDTH - MIN_WIDTH) * share.gold / std::max(1, largestShare);
	auto &bar = form.node<Panel>("sprGold");
	bar.setSize({width, bar.size().height});
	form.node<Label>("ttfGold").setText(std::to_string(share.gold));
	// Takes the bar's x as its left edge, so the number follows the bar's end.
	form.node<Label>("ttfGold").setX(bar.position().x + width + GAP);

	const std::tm time = WallClock::localTime(share.timestamp);
	// std::tm counts years from 1900 and months from 0.
	form.node<Label>("ttfTime").setText(
		text("redpacket.timeformat", time.tm_year + 1900, time.tm_mon + 1, time.tm_mday, time.tm_hour, time.tm_min));
}
}

void showRedPacketIcon(DialogUI &screen)
{
	constexpr Size ICON_SIZE{44, 44};
	screen.node("nodeIcon").add(createGood(RedPacketController::GOOD_ID, ICON_SIZE));
}

void updateRedPacketBadge(DialogUI &screen)
{
	screen.node("sprNotice").setVisible(redPackets().get_available_redpacket_num() > 0);
}

std::vector<int> GuildRedPacketUI::onPullData()
{
	redPackets().query_info();
	return replyCommandNumbers<RedPacketList>();
}

void GuildRedPacketUI::initUI()
{
	onButton("menuItemSendRedPacket", [] { GuildRedPacketSendUI::showDlg(); });
	onButton("menuItemShowRedPacketList", [] { GuildRedPacketListUI::showDlg(); });
	keepSubscription(the<Event>().Register(ON_AVAILABLE_REDPACKET_NUM_UPDATE, [this] { updateRedPacketBadge(*this); }));
	// The event only reports later changes, so the first state is drawn here.
	updateRedPacketBadge(*this);
	showRedPacketIcon(*this);
}

std::vector<int> GuildRedPacketDetailUI::onPullData()
{
	redPackets().query_detail(packetId);
	return replyCommandNumbers<RedPacketShares>();
}

void GuildRedPacketDetailUI::initUI()
{
	constexpr int ROWS = 8;
	auto shares = redPackets().get_redpacket_detail(packetId);
	// The ascending order puts the largest share at the back, where the next line reads it. Equal
	// shares keep the order in which the server sent them. `shares` is a copy, so the controller's
	// data stays unsorted.
	std::ranges::stable_sort(shares, {}, &DATA_REDPACKET_DETAIL_ITEM::gold);
	const int largestShare = shares.empty() ? 0 : shares.back().gold;

	auto &list = List<DATA_REDPACKET_DETAIL_ITEM>::createIn(
		node("nodeDetailList"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	// The largest share is captured by value because rows can be drawn after this method has
	// returned.
	list.renderItemHandler = [largestShare](ListItem &cell, auto &share) { renderShare(cell, share, largestShare); };
	list.set_data(std::move(shares));
}

void GuildRedPacketResultUI::initUI()
{
	node<Label>("ttfMoney").setText(std::to_string(money));
	onButton("onExitClick", [] { closeDlg(); });
}
