/*
 * Builds the two tabs and their buttons, then copies the traffic counts from SystemController into
 * labels on each refresh, which a timer repeats every two seconds.
 */
#include "features/system/SystemUI.h"
#include "core/Format.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/system/SystemController.h"
#include "ui/widgets/Tab.h"

void SystemUI::initUI()
{
	Tab({.items = nodes<MenuItem>({"tabNetwork", "tabFrame"}),
		 .labels = nodes<Label>({"ttfTabNetwork", "ttfTabFrame"}),
		 .views = nodes({"networkNode", "frameNode"})});
	// The handler doesn't touch the labels, so the counts since the reset show up with the next
	// refresh, up to two seconds later.
	onButton("menuItemResetNetworkStat", [] { the<SystemController>().reset_triffic_statistic(); });
	onButton("menuItemSetFpsVisible", [] { the<Theatre>().showFrameRate = !the<Theatre>().showFrameRate; });

	constexpr double REFRESH_SECONDS = 2;
	refreshTimer = the<Timers>().every(REFRESH_SECONDS, [this](double) { refresh(); });
}

void SystemUI::refresh()
{
	const auto traffic = the<SystemController>().get_network_statistic();
	node<Label>("ttfSendStat")
		.setText(fillPlaceholders("当前发送:%d字节,总发送:%d字节", {traffic.cur_send, traffic.total_send}));
	node<Label>("ttfRecvStat")
		.setText(fillPlaceholders("当前接收:%d字节,总接收:%d字节", {traffic.cur_receive, traffic.total_receive}));
}
