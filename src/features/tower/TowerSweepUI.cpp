/*
 * Shows a running or idle sweep of the tower's floors and lets the player start or cancel it. The
 * screen keeps no sweep state: each refresh() reads it from the tower controller. While a sweep
 * runs, a countdown ends in sweepTimeUp() and another refresh(), which starts the countdown for
 * the following floor.
 */
#include "features/tower/TowerSweepUI.h"
#include "config/tables/TowerCfg.h"
#include "core/MultiLang.h"
#include "features/tower/TowerController.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/HtmlText.h"

void TowerSweepUI::initUI()
{
	onButton("menuItemStartSweepClick", [] { tower().startSweep(); });
	onButton("menuItemCancelSweepClick", [] { tower().endSweep(); });

	constexpr int ROWS = 3;
	sweptFloors = &List<int>::createIn(
		node("nodeResultList"),
		{.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false, .align_page = true});
	sweptFloors->renderItemHandler = [](ListItem &cell, int floor) {
		Layout &form = cell.load("ui/mail/saodang_item");
		form.node<Label>("ttfFloor").setText(text("tower.sweep_curbarrier", floor));
		// A floor without a row in the table keeps its title but gets no rewards.
		if(const TowerFloorRow *row = the<TowerCfg>().get(floor))
			showGoodTips(rewardsStrToRewardItems(row->reward), form.node("nodeReward"),
						 {.gap = 8, .align = Align::start});
	};
}

void TowerSweepUI::refresh()
{
	showSweepState();
	showCurrentFloor();
	sweptFloors->set_data(tower().getSweptFloors());
}

void TowerSweepUI::showSweepState()
{
	const bool isSweeping = tower().getTowerInfo().sweep_status == 1;
	node("btnStartSweep").setVisible(!isSweeping);
	node("btnCancelSweep").setVisible(isSweeping);
	node<Label>("ttfSweepBtnName")
		.setText(text(isSweeping ? "dungeon.sweep.btn.cancelsweep" : "dungeon.sweep.btn.startsweep"));
	node("nodeLeft").setVisible(isSweeping);

	if(isSweeping)
		countDownToNextFloor();
	else
		node<Label>("ttfSweepState").setText(text("dungeon.sweep.stateidle"));
}

void TowerSweepUI::countDownToNextFloor()
{
	const auto formatState = [](double seconds) {
		return text("tower.sweep_state", tower().getTowerInfo().cur_barrier, format_time(seconds));
	};
	// sweepTimeUp() has to come first, because refresh() reads the floor, the time left and the
	// swept floors that it has moved on.
	const auto onFloorSwept = [this] {
		tower().sweepTimeUp();
		refresh();
	};
	countDown(node<Label>("ttfSweepState"), tower().getSweepTimeLeft(), formatState, onFloorSwept);
}

void TowerSweepUI::showCurrentFloor()
{
	const auto &info = tower().getTowerInfo();
	// The current floor counts as left. With cur_barrier 5 and max_barrier 8, 4 floors are left:
	// the needed time is 4 times getTimePerSweep(), and 3 sweeps remain after the current one.
	// With cur_barrier 9 the result is 0.
	const int floorsLeft = std::max(0, info.max_barrier - info.cur_barrier + 1);
	node<Label>("ttfCurFloor").setText(std::to_string(info.cur_barrier));
	node<Label>("ttfTotalFloor").setText(std::to_string(info.max_barrier));
	node<Label>("ttfNeedTime").setText(format_time(tower().getTimePerSweep() * floorsLeft));
	node<Label>("ttfSweepRemainTimes")
		.setText(text("dungeon.sweep.leftTimes") + std::to_string(std::max(0, floorsLeft - 1)));
	node<Label>("ttfSign").setText(text("tower.cur_barrier", info.cur_barrier));

	const TowerFloorRow *row = the<TowerCfg>().get(info.cur_barrier);
	if(!row)
		return;
	node<Label>("ttfTarget").setText(row->name);
	Markup rewards;
	for(auto &item : rewardsStrToRewardItems(row->reward))
		rewards += escapeTags(" ") + translateRewardItemToHtmlText(item);
	// refresh() runs again after each floor, so the old text has to go before the new one is
	// added.
	node("ttfDrop").removeChildren();
	node("ttfDrop").addNew<HtmlText>(rewards, HtmlTextOptions{.line_size = {390, 24}, .size = 17});
}
