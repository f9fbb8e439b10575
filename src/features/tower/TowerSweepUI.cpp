#include "features/tower/TowerSweepUI.h"
#include "config/tables/TowerCfg.h"
#include "core/MultiLang.h"
#include "features/tower/TowerController.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/HtmlText.h"

namespace {
int countFloorsLeft()
{
	const auto &info = tower().getTowerInfo();
	return std::max(0, info.max_barrier - info.cur_barrier + 1);
}
}

void TowerSweepUI::initUI()
{
	onButton("menuItemStartSweepClick", [] { tower().startSweep(); });
	onButton("menuItemCancelSweepClick", [] { tower().endSweep(); });

	constexpr int ROWS = 3;
	list = &List<Result>::createIn(
		node("nodeResultList"),
		{.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false, .align_page = true});
	list->renderItemHandler = [](ListItem &cell, const Result &result) {
		Layout &form = cell.load("ui/mail/saodang_item");
		form.node<Label>("ttfFloor").setText(text("tower.sweep_curbarrier", result.floor));
		if(const TowerFloorRow *row = the<TowerCfg>().get(result.floor))
			showGoodTips(rewardsStrToRewardItems(row->reward), form.node("nodeReward"),
						 {.gap = 8, .align = Align::start});
	};
}

void TowerSweepUI::refresh()
{
	const bool isSweeping = tower().getTowerInfo().sweep_status == 1;
	node("btnStartSweep").setVisible(!isSweeping);
	node("btnCancelSweep").setVisible(isSweeping);
	node<Label>("ttfSweepBtnName")
		.setText(text(isSweeping ? "dungeon.sweep.btn.cancelsweep" : "dungeon.sweep.btn.startsweep"));
	node("nodeLeft").setVisible(isSweeping);
	showCurrentFloor();
	showSweepState(isSweeping);
}

void TowerSweepUI::showCurrentFloor()
{
	const auto &info = tower().getTowerInfo();
	node<Label>("ttfCurFloor").setText(std::to_string(info.cur_barrier));
	node<Label>("ttfTotalFloor").setText(std::to_string(info.max_barrier));
	node<Label>("ttfNeedTime").setText(format_time(tower().getTimePerSweep() * countFloorsLeft()));
	node<Label>("ttfSweepRemainTimes")
		.setText(text("dungeon.sweep.leftTimes") + std::to_string(std::max(0, countFloorsLeft() - 1)));
	node<Label>("ttfSign").setText(text("tower.cur_barrier", info.cur_barrier));

	const TowerFloorRow *row = the<TowerCfg>().get(info.cur_barrier);
	if(!row)
		return;
	node<Label>("ttfTarget").setText(row->name);
	Markup rewards;
	for(auto &item : rewardsStrToRewardItems(row->reward))
		rewards += escapeTags(" ") + translateRewardItemToHtmlText(item);
	node("ttfDrop").removeChildren();
	node("ttfDrop").addNew<HtmlText>(rewards, HtmlTextOptions{.line_size = {390, 24}, .size = 17});
}

void TowerSweepUI::showSweepState(bool isSweeping)
{
	auto &state = node<Label>("ttfSweepState");
	if(!isSweeping)
		return state.setText(text("dungeon.sweep.stateidle"));

	const auto formatState = [](double seconds) {
		return text("tower.sweep_state", tower().getTowerInfo().cur_barrier, format_time(seconds));
	};
	countDown(state, tower().getSweepTimeLeft(), formatState, [this] { onFloorSwept(); });
}

void TowerSweepUI::onFloorSwept()
{
	results.insert(results.begin(), {tower().getTowerInfo().cur_barrier});
	list->set_data(results);
	tower().sweepTimeUp();
	refresh();
}
