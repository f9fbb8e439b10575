/*
 * Reads the running totals of the game socket and subtracts the values noted at the last reset, so
 * the socket's own counters are never changed. Separately, a server message shows or hides the
 * button that opens SystemUI, and entryButton records whether that button exists.
 */
#include "features/system/SystemController.h"
#include "app/GameMgr.h"
#include "core/Enums.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/system/SettingUI.h"
#include "features/system/SystemUI.h"
#include "net/GameSocket.h"
#include "net/messages/pt_10.h"
#include "ui/Screens.h"

void SystemController::start()
{
	the<Screens>().registerScreen<SystemUI>();
	the<Screens>().registerScreen<SettingUI>();
	the<GameSocket>().on<SystemPanelAccess>([this](const SystemPanelAccess &message) {
		const bool hasAccess = message.state == 1;
		if(hasAccess)
			show_entry();
		else
			hide_entry();
	});
}

void SystemController::reset_triffic_statistic()
{
	// With 5000 bytes sent at the reset and 5600 now, get_network_statistic gives cur_send 600 and
	// total_send 5600.
	sentBefore = the<GameSocket>().traffic.sent;
	receivedBefore = the<GameSocket>().traffic.received;
}

SystemController::Statistic SystemController::get_network_statistic() const
{
	const auto &traffic = the<GameSocket>().traffic;
	return {.cur_send = traffic.sent - sentBefore,
			.cur_receive = traffic.received - receivedBefore,
			.total_send = traffic.sent,
			.total_receive = traffic.received};
}

void SystemController::show_entry()
{
	constexpr float DISTANCE_FROM_EDGE = 40;
	const auto scene = the<GameMgr>().getGameScene();
	// A repeated grant must not add a second button. Without a game scene the grant isn't
	// remembered, so show_entry has to be called again later.
	if(entryButton || !scene)
		return;

	entryButton = std::make_shared<Node>();
	entryButton->setPosition(DISTANCE_FROM_EDGE, the<Theatre>().visibleSize().height - DISTANCE_FROM_EDGE);
	auto &menuItem = entryButton->addNew<MenuItem>("common_chongzhi_Normal.png", "common_chongzhi_Selected.png");
	menuItem.onTap = [](int, MenuItem &) { the<Screens>().show("SystemUI"); };
	scene->add(entryButton, LayerOrder::eULTips);
}

void SystemController::hide_entry()
{
	if(entryButton)
		entryButton->remove();
	// show_entry builds a new button only while this is null.
	entryButton = nullptr;
}
