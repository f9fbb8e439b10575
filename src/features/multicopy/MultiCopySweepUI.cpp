/*
 * Sweeps one barrier once or three times and shows the goods on a SweepBoard. The start button
 * starts or cancels the sweep through the shared team dungeon controller. Its sweepChanged signal
 * then switches the board, and runSwept passes the rewards of a run to onRunEnded. The totals
 * collect in the controller, not here, so they are cleared when the screen opens and at each tap
 * on the start button.
 */
#include "features/multicopy/MultiCopySweepUI.h"
#include "config/tables/MultiCopyCfg.h"
#include "engine/Controls.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/role/RoleController.h"
#include "ui/Dialog.h"
#include "ui/UnwantedTaps.h"

namespace {
std::vector<RewardItem> getPossibleGoods(const TeamBarrierRow &barrier)
{
	std::vector<RewardItem> goods;
	// Goods that occur in both reward strings are listed twice. Entries without a goods id are
	// left out, and the count is 0 because nothing has been gained yet.
	for(auto *rewards : {&barrier.reward, &barrier.first_reward}) {
		for(auto &item : rewardsStrToRewardItems(*rewards)) {
			if(item.goods_id)
				goods.emplace_back(item.type, 0, item.goods_id);
		}
	}
	return goods;
}
}

void MultiCopySweepUI::initUI()
{
	onButton("onSweep1Times", [this] { selectRunCount(1); });
	onButton("onSweep3Times", [this] { selectRunCount(3); });
	onButton("onStartSweep", [this] { startOrStopSweep(); });
	node<Label>("ttfTitle").setText(barrier.name);
	node<Label>("ttfTili").setText(std::to_string(the<RoleController>().get_ps()));

	constexpr int GOODS_COLUMNS = 4;
	// Must come before the subscriptions, whose handlers use the board without a null check.
	board = std::make_unique<SweepBoard>(*dialog()->layout(), GOODS_COLUMNS);
	board->showPossibleGoods(getPossibleGoods(barrier));
	board->showSweeping(teamDungeons().getIsSweeping());
	teamDungeons().clearSweepReward();
	selectRunCount(1);

	keepSubscription(teamDungeons().sweepChanged.connect([this] {
		board->showSweeping(teamDungeons().getIsSweeping());
		ignoreImpatientTap(*dialog()); // a late second tap would stop the sweep, or start it again
	}));
	keepSubscription(teamDungeons().runSwept.connect([this](const RewardItems &items) { onRunEnded(items); }));
}

void MultiCopySweepUI::selectRunCount(int newCount)
{
	runCount = newCount;
	node<MenuItem>("btn1Times").setSelected(runCount == 1);
	node<MenuItem>("btn3Times").setSelected(runCount == 3);
}

void MultiCopySweepUI::startOrStopSweep()
{
	teamDungeons().clearSweepReward();
	if(teamDungeons().getIsSweeping())
		return teamDungeons().cancelSweep();
	board->showPossibleGoods(getPossibleGoods(barrier));
	teamDungeons().startSweep(barrier.id, runCount);
}

void MultiCopySweepUI::onRunEnded(const RewardItems &rewards)
{
	// After the last run the sweep is ended through the same call that the player's cancel uses.
	// The rewards of that run are still added below.
	if(teamDungeons().getSweepRemainTimes() <= 0) {
		teamDungeons().cancelSweep();
		board->showSweeping(false);
	}
	for(auto &item : rewards)
		board->onItemGained(item, teamDungeons().getSweepRewardInfo());
	board->showTotals(teamDungeons().getSweepRewardInfo());
}
