#include "features/trial/TrialDungeonUI.h"
#include "app/update/UpdateController.h"
#include "config/tables/ParkourCfg.h"
#include "config/tables/TrialBarrierCfg.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/role/RoleController.h"
#include "features/trial/TrialBarrierController.h"
#include "ui/Formats.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/List.h"

namespace {
constexpr size_t MAX_RINGS = 4;
constexpr float PICTURE = 1.7f;

// The pictures are numbered across all trials, in the order of the dungeons' ids.
int getPictureNumber(const TrialDungeonRow &dungeon)
{
	int place = 1;
	for(auto &[id, trial] : the<TrialBarrierCfg>().get_all_barriers())
		for(auto &[difficulty, row] : trial.dungeons)
			place += row->id < dungeon.id;
	return place;
}

void renderRing(ListItem &cell, const TrialDungeonRow &dungeon)
{
	const bool open = the<RoleController>().get_lv() >= dungeon.open_lv;
	Layout &form = cell.load("ui/shilianfuben_dungeon_item");
	auto &pane = form.node("nodeThumb").addNew<Clip>(std::make_shared<Sprite>("trials_pane.png"));
	auto &picture =
		pane.addNew<Sprite>(fillPlaceholders("images/trialBarrier/trial_dungeon_%d.jpg", {getPictureNumber(dungeon)}));
	picture.setScale(PICTURE);
	picture.setGrey(!open);
	form.node<Sprite>("sprRing").setFrame(open ? "trials_ring.png" : "trials_ring_off.png");
	form.node<Label>("ttfDungeonName").setText(dungeon.name);
	form.node<Label>("ttfOpenLv").setText(text("trialBarrier.dungeon_openLv", dungeon.open_lv));
	form.node("ttfOpenLv").setVisible(!open);
	form.node<Label>("ttfDifficulty").setText(text("trialBarrier.dungeon_difficulty", dungeon.difficulty));
	form.node("ttfDifficulty").setVisible(open);
}

// The server checks whether the player may enter.
void requestEntry(const TrialDungeonRow &dungeon)
{
	const ParkourBarrierRow *course =
		dungeon.type == TrialType::PI_XIE ? the<ParkourCfg>().get_barrier(dungeon.scene_id) : nullptr;
	the<UpdateController>().check_res_by_scene(course ? course->scene_id : dungeon.scene_id, [&dungeon] {
		the<TrialBarrierController>().enter_trial_dungeon(dungeon);
	});
}
}

void TrialDungeonUI::initUI()
{
	refreshOnReplies<SCMD12570, SCMD12573>();
	onButton("menuItemClearCD", [this] { the<TrialBarrierController>().clear_cd(trial.id); });
	node<Label>("ttfBarrierName").setText(trial.name);
	std::vector<const TrialDungeonRow *> all;
	for(auto &[difficulty, row] : trial.dungeons)
		all.push_back(row);
	rings = &List<const TrialDungeonRow *>::createIn(
		node("nodeDungeonList"),
		{.repeat_x = int(std::clamp<size_t>(all.size(), 1, MAX_RINGS)), .enable_scroll = false});
	rings->renderItemHandler = [](ListItem &cell, const TrialDungeonRow *row) { renderRing(cell, *row); };
	rings->clickItemHandler = [](const TrialDungeonRow *row, ListTap) { requestEntry(*row); };
	rings->set_data(all);
}

void TrialDungeonUI::refresh()
{
	const auto &trials = the<TrialBarrierController>();
	const TimeLeft rest = trials.getCooldown(trial.id);
	node<Label>("ttfEnterTimes").setText(std::to_string(trials.get_trial_barrier_info(trial.id).enter_times));
	node("nodeCD").setVisible(rest.seconds() > 0);
	countDown(node<Label>("ttfCD"), rest, format_time1);
}

// The easiest fight, unless the trial is on cooldown or has no attempts left today.
Node *TrialDungeonUI::findTutorialTarget(const std::string &)
{
	const auto &trials = the<TrialBarrierController>();
	const bool open =
		trials.get_trial_barrier_info(trial.id).enter_times > 0 && trials.getCooldown(trial.id).seconds() <= 0;
	return open ? rings->get_item(1) : nullptr;
}
