/*
 * Lets the player choose how many trainings to buy with gold and plays back the result. The choice
 * is kept as a number from 1, matching the names of the buttons and price nodes, and is sent
 * through MountController. The answer comes back as an event with a list of steps, whose texts are
 * shown at short intervals while the button is disabled. A final refresh then brings the display
 * in line with the controller's data.
 */
#include "features/mount/GoldTrainMountUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/MountCfg.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "engine/Theatre.h"
#include "features/mount/MountController.h"
#include "features/mount/MountRules.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int TRAINING_COUNTS[] = {1, 10, 50}; // the player's choices
constexpr double STEP_INTERVAL = 0.1; // seconds between the texts of two training steps
constexpr double STEP_DURATION = 0.3; // seconds until a text has faded out
constexpr int CRITICAL_EFFECT = 1102;
constexpr float EFFECT_BELOW_CENTRE = 120; // so that the effect doesn't cover messages

// Returns the movement of the effect for a critical success, or null for a normal one.
const char *getCriticalMovement(int flag)
{
	switch(flag) {
	case 2: return "xiaobaoji";
	case 3: return "dabaoji";
	default: return nullptr;
	}
}

// The price grows in proportion: at 5 gold for one piece of fodder, 10 trainings cost 50. Without
// a price row it is 0.
int getTrainingPrice(int times)
{
	const GoodsPriceRow *row = the<MountCfg>().getLucky(MOUNT_FODDER);
	return row ? row->currency_value * times : 0;
}
}

void GoldTrainMountUI::initUI()
{
	on("onChoose", [this](int tag) { selectTrainingCount(tag); });
	// The index can't leave the array, because selectTrainingCount rejects choices outside it and
	// the initial value is 1.
	on("onTrain", [this] { the<MountController>().train_mount_with_gold(TRAINING_COUNTS[selectedChoice - 1]); });
	keepSubscription(the<Event>().Register(ON_MOUNT_TRAIN_SUCCESS, [this](auto &steps) { showTrainingSteps(steps); }));
	selectTrainingCount(1);
}

void GoldTrainMountUI::refresh()
{
	const auto &record = the<MountController>().getMountInfo();
	showExp(record.train_lv, record.train_exp);
	for(int choice = 1; choice <= std::ssize(TRAINING_COUNTS); choice++) {
		const int price = getTrainingPrice(TRAINING_COUNTS[choice - 1]);
		showPrice(node("nodePrice" + std::to_string(choice)), RewardType::eGold, price, Ground::ink);
	}
}

void GoldTrainMountUI::selectTrainingCount(int choice)
{
	if(choice < 1 || choice > std::ssize(TRAINING_COUNTS))
		return;
	selectedChoice = choice;
	for(int i = 1; i <= std::ssize(TRAINING_COUNTS); i++)
		node<MenuItem>("btnChoice" + std::to_string(i)).setSelected(i == choice);
}

void GoldTrainMountUI::showExp(int level, int exp)
{
	const MountTrainRow *row = the<MountCfg>().getMountTrainListByLevel(level);
	// A level without a row, or with a limit of 0, has nothing to fill, so the bar is shown full.
	// Otherwise 30 of 120 points give 25 percent.
	const int requiredExp = row ? row->exp_limit : 0;
	node<Label>("ttfLevel").setText(fillPlaceholders("Lv.%d", {level}));
	node<Label>("ttfExp").setText(formatTrainingExp(level, exp));
	node<Gauge>("barExp").setPercent(requiredExp > 0 ? 100.f * exp / requiredExp : 100);
}

// Shows the steps one after the other, then enables the button again.
void GoldTrainMountUI::showTrainingSteps(const std::vector<DATA_MOUNT_TRAIN_STEP> &steps)
{
	auto &button = node<MenuItem>("btnOk");
	button.setEnabled(false);
	Node &place = node("nodeSteps");
	// Drops what is left of an earlier playback, including its call that enables the button. The
	// new sequence below takes over that task.
	place.stopActions();
	for(size_t i = 0; i < steps.size(); i++) {
		const double delay = (i + 1) * STEP_INTERVAL;
		// Each step is copied into its callback, since the vector belongs to the event and may be
		// gone when the callback runs.
		place.run(sequence(wait(delay), call([this, step = steps[i]] { showTrainingStep(step); })));
	}

	// Ten steps take 10 * 0.1 + 0.3 = 1.3 seconds: the last text appears after 1.0 and needs 0.3
	// to fade.
	const double totalDuration = steps.size() * STEP_INTERVAL + STEP_DURATION;
	place.run(sequence(wait(totalDuration), call([this, &button] {
						   button.setEnabled(true);
						   refresh();
					   })));
}

void GoldTrainMountUI::showTrainingStep(const DATA_MOUNT_TRAIN_STEP &step)
{
	constexpr Vec2 RISEN{0, 50};
	auto &label =
		node("nodeSteps").addNew<Label>(text("mount.train_add_exp", step.add_exp), TextStyle{.size = 30, .outline = 2});
	// Flags 2 and 3 are the critical successes that also get an effect below; they are blue, the
	// others green.
	label.setColor(colorOnDarkBackground(step.crit_flag > 1 ? Color::BLUE : Color::GREEN));
	label.run(ease(Ease::out, moveTo(STEP_DURATION, RISEN)));
	// Runs alongside the upward movement. Level and bar advance as each text vanishes, so they
	// follow the steps one by one. The label removes itself last.
	label.run(sequence(fadeOut(STEP_DURATION), call([this, step, &label] {
						   showExp(step.train_lv, step.train_exp);
						   label.remove();
					   })));

	const char *movement = getCriticalMovement(step.crit_flag);
	if(!movement)
		return;
	const auto effect = SceneEffect::create(CRITICAL_EFFECT, {.movement = movement});
	placeInMiddle(*effect, -EFFECT_BELOW_CENTRE);
	the<Theatre>().stage()->add(effect, LayerOrder::eULTips);
}
