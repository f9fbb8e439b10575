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

namespace {
constexpr float FROM_EDGE = 40;
}

void SystemController::start()
{
	the<Screens>().registerScreen<SystemUI>();
	the<Screens>().registerScreen<SettingUI>();
	the<GameSocket>().on<SCMD10015>([this](const SCMD10015 &news) {
		if(news.state == 1)
			show_entry();
		else
			hide_entry();
	});
}

void SystemController::reset_triffic_statistic()
{
	sentBefore = the<GameSocket>().traffic.sent;
	receivedBefore = the<GameSocket>().traffic.received;
}

SystemController::Statistic SystemController::get_network_statistic() const
{
	const auto &all = the<GameSocket>().traffic;
	return {all.sent - sentBefore, all.received - receivedBefore, all.sent, all.received};
}

void SystemController::show_entry()
{
	const auto scene = the<GameMgr>().getGameScene();
	if(entryButton || !scene)
		return;
	entryButton = std::make_shared<Node>();
	entryButton->setPosition(FROM_EDGE, the<Theatre>().visibleSize().height - FROM_EDGE);
	entryButton->addNew<MenuItem>("common_chongzhi_Normal.png", "common_chongzhi_Selected.png").onTap =
		[](int, MenuItem &) { the<Screens>().show("SystemUI"); };
	scene->add(entryButton, LayerOrder::eULTips);
}

void SystemController::hide_entry()
{
	if(entryButton)
		entryButton->remove();
	entryButton = nullptr;
}
