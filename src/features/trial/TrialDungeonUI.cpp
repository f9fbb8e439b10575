/*
 * Builds the screen of one trial: a list of rings, one for each difficulty, with the attempts and
 * the cooldown. `initUI()` fills the list once from the trial's table row, while `refresh()`
 * rereads what changes during play from the controller and is registered for two kinds of replies.
 * A tap on a ring goes through `requestEntry()`, which has the scene's resources checked before
 * the controller is asked to enter.
 */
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
// The pictures are numbered across all trials, in the order of the dungeons' ids.
int getPictureNumber(const TrialDungeonRow &dungeon)
{
	// Counts the dungeons with a smaller id, so the lowest id gets picture 1. With the ids 11, 12
	// and 21, dungeon 21 gets 1 + 2 = 3. A new dungeon with a low id therefore shifts the pictures
	// of those after it.
	int number = 1;
	for(auto &[id, trial] : the<TrialBarrierCfg>().get_all_barriers())
		for(auto &[difficulty, row] : trial.dungeons)
			if(row->id < dungeon.id)
				number++;
	return number;
}

void renderRing(ListItem &cell, const TrialDungeonRow &dungeon)
{
	constexpr float PICTURE_SCALE = 1.7f;
	// The level changes only the look of the ring: below `open_lv` it is grey and shows the
	// required level in place of the difficulty.
	const bool isOpen = the<RoleController>().get_lv() >= dungeon.open_lv;
	Layout &form = cell.load("ui/shilianfuben_dungeon_item");

	auto &clip = form.node("nodeThumb").addNew<Clip>(std::make_shared<Sprite>("trials_pane.png"));
	auto &picture =
		clip.addNew<Sprite>(fillPlaceholders("images/trialBarrier/trial_dungeon_%d.jpg", {getPictureNumber(dungeon)}));
	picture.setScale(PICTURE_SCALE);
	picture.setGrey(!isOpen);
	form.node<Sprite>("sprRing").setFrame(isOpen ? "trials_ring.png" : "trials_ring_off.png");

	form.node<Label>("ttfDungeonName").setText(dungeon.name);
	form.node<Label>("ttfOpenLv").setText(text("trialBarrier.dungeon_openLv", dungeon.open_lv));
	form.node("ttfOpenLv").setVisible(!isOpen);
	form.node<Label>("ttfDifficulty").setText(text("trialBarrier.dungeon_difficulty", dungeon.difficulty));
	form.node("ttfDifficulty").setVisible(isOpen);
}

// The server checks whether the player may enter.
void requestEntry(const TrialDungeonRow &dungeon)
{
	int scene = dungeon.scene_id;
	if(dungeon.type == TrialType::PI_XIE) { // a runner game: `scene_id` contains the id of its course
		// If the table has no such course, `scene` keeps the id from the dungeon's row.
		const ParkourBarrierRow *course = the<ParkourCfg>().get_barrier(dungeon.scene_id);
		if(course)
			scene = course->scene_id;
	}
	// The callback holds a reference to the row, so the row has to outlive the check. Pass a row
	// of the config table here, not a local copy.
	the<UpdateController>().check_res_by_scene(
		scene, [&dungeon] { the<TrialBarrierController>().enter_trial_dungeon(dungeon); });
}
}

void TrialDungeonUI::initUI()
{
	refreshOnReplies<TrialList, TrialCooldownCleared>();
	onButton("menuItemClearCD", [this] { the<TrialBarrierController>().clear_cd(trial.id); });
	node<Label>("ttfBarrierName").setText(trial.name);

	constexpr size_t MAX_RINGS = 4;
	std::vector<const TrialDungeonRow *> dungeons;
	for(auto &[difficulty, row] : trial.dungeons)
		dungeons.push_back(row);
	// An empty trial still gets one column: 0 dungeons give 1, 3 give 3 and 6 give 4.
	const int visibleRings = std::clamp<size_t>(dungeons.size(), 1, MAX_RINGS);
	rings = &List<const TrialDungeonRow *>::createIn(node("nodeDungeonList"),
													 {.repeat_x = visibleRings, .enable_scroll = false});
	rings->renderItemHandler = [](ListItem &cell, const TrialDungeonRow *row) { renderRing(cell, *row); };
	rings->clickItemHandler = [](const TrialDungeonRow *row, ListTap) { requestEntry(*row); };
	rings->set_data(dungeons);
}

void TrialDungeonUI::refresh()
{
	const auto &trials = the<TrialBarrierController>();
	const TimeLeft cooldown = trials.getCooldown(trial.id);
	node<Label>("ttfEnterTimes").setText(std::to_string(trials.get_trial_barrier_info(trial.id).enter_times));
	node("nodeCD").setVisible(cooldown.seconds() > 0);
	countDown(node<Label>("ttfCD"), cooldown, format_time1);
}

// The easiest fight, unless the trial is on cooldown or has no attempts left today.
Node *TrialDungeonUI::findTutorialTarget(const std::string &)
{
	const auto &trials = the<TrialBarrierController>();
	const bool hasAttempts = trials.get_trial_barrier_info(trial.id).enter_times > 0;
	const bool isOnCooldown = trials.getCooldown(trial.id).seconds() > 0;
	// The rings keep the order of `trial.dungeons`, so the easiest dungeon has to come first
	// there. `rings` is null until `initUI()` has run.
	return hasAttempts && !isOnCooldown ? rings->get_item(1) : nullptr;
}
