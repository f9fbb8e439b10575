/*
 * Requests the sweep price for one trial, shows the dungeon, attempts and cost from the reply, and
 * sends the sweep on a button. The controller closes the screen once the sweep has succeeded.
 */
#include "features/trial/TrialBarrierOneKeyUI.h"
#include "config/tables/TrialBarrierCfg.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/trial/TrialBarrierController.h"

std::vector<int> TrialBarrierOneKeyUI::onPullData()
{
	the<TrialBarrierController>().query_onekey_info(trial);
	return replyCommandNumbers<TrialSweepPrice>();
}

void TrialBarrierOneKeyUI::initUI()
{
	onButton("menuItemOneKeyTrial", [this] { the<TrialBarrierController>().onekey_trial(trial); });
}

void TrialBarrierOneKeyUI::refresh()
{
	const TrialSweepPrice &sweep = the<TrialBarrierController>().get_onekey_data();
	const auto &table = the<TrialBarrierCfg>();
	const TrialDungeonRow *dungeon = table.get_dungeon_by_id(sweep.target_dungeon_id);
	// The dungeon's type is also the id of its gate. An unknown target dungeon leaves the gate
	// null, and the text for no passed dungeon stays.
	const TrialBarrierRow *gate = dungeon ? table.get_barrier(dungeon->type) : nullptr;
	std::string target = text("trialBarrier.no_pass_dungeon");
	// A gate is only looked up for a dungeon that was found, so dungeon can't be null here.
	if(gate)
		target = fillPlaceholders("%s%s(lv.%d)", {gate->name, dungeon->name, dungeon->open_lv});
	node<Label>("ttfTargetBarrierInfo").setText(target);
	node<Label>("ttfTimes").setText(std::to_string(sweep.times));
	node<Label>("ttfCost").setText(std::to_string(sweep.cost));
}
