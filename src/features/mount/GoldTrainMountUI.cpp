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
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int TIMES[] = {1, 10, 50};
// APART: seconds between the texts of two training steps. LAST: seconds until a text has faded out.
constexpr double APART = 0.1, LAST = 0.3;
constexpr int CRITICAL = 1102; // id of an effect
constexpr float BELOW_MESSAGES = 120;

const char *criticalMovement(int flag)
{
	return flag == 2 ? "xiaobaoji" : flag == 3 ? "dabaoji" : nullptr;
}

int getTrainingPrice(int times)
{
	const GoodsPriceRow *row = the<MountCfg>().getLucky(MOUNT_FODDER);
	return row ? row->currency_value * times : 0;
}
}

void GoldTrainMountUI::initUI()
{
	on("onChoose", [this](int tag) { selectTrainingCount(tag); });
	on("onTrain", [this] { the<MountController>().train_mount_with_gold(TIMES[selectedChoice - 1]); });
	keepSubscription(the<Event>().Register(ON_MOUNT_TRAIN_SUCCESS, [this](auto &steps) { showTrainingSteps(steps); }));
	selectTrainingCount(1);
}

void GoldTrainMountUI::refresh()
{
	const auto &record = the<MountController>().getMountInfo();
	showExp(record.train_lv, record.train_exp);
	for(int choice = 1; choice <= std::ssize(TIMES); choice++)
		showPrice(node("nodePrice" + std::to_string(choice)), RewardType::eGold, getTrainingPrice(TIMES[choice - 1]),
				  Ground::ink);
}

void GoldTrainMountUI::selectTrainingCount(int choice)
{
	if(choice < 1 || choice > std::ssize(TIMES))
		return;
	selectedChoice = choice;
	for(int i = 1; i <= std::ssize(TIMES); i++)
		node<MenuItem>("btnChoice" + std::to_string(i)).setSelected(i == choice);
}

void GoldTrainMountUI::showExp(int level, int exp)
{
	const MountTrainRow *row = the<MountCfg>().getMountTrainListByLevel(level);
	const int limit = row ? row->exp_limit : 0;
	node<Label>("ttfLevel").setText(fillPlaceholders("Lv.%d", {level}));
	node<Label>("ttfExp").setText(formatTrainingExp(level, exp));
	node<Gauge>("barExp").setPercent(limit > 0 ? 100.f * exp / limit : 100);
}

// Shows the steps one after the other, then enables the button again.
void GoldTrainMountUI::showTrainingSteps(const std::vector<DATA_MOUNT_TRAIN_STEP> &steps)
{
	auto &button = node<MenuItem>("btnOk");
	Node &place = node("nodeSteps");
	place.stopActions();
	button.setEnabled(false);
	for(size_t i = 0; i < steps.size(); i++)
		place.run(sequence(wait((i + 1) * APART), call([this, step = steps[i]] { showTrainingStep(step); })));
	place.run(sequence(wait(steps.size() * APART + LAST), call([this, &button] {
						   button.setEnabled(true);
						   refresh();
					   })));
}

void GoldTrainMountUI::showTrainingStep(const DATA_MOUNT_TRAIN_STEP &step)
{
	auto &label =
		node("nodeSteps").addNew<Label>(text("mount.train_add_exp", step.add_exp), TextStyle{.size = 30, .outline = 2});
	label.setColor(colorOnDarkBackground(step.crit_flag > 1 ? Color::BLUE : Color::GREEN));
	label.run(ease(Ease::out, moveTo(LAST, {0, 50})));
	label.run(sequence(fadeOut(LAST), call([this, step, &label] {
						   showExp(step.train_lv, step.train_exp);
						   label.remove();
					   })));
	if(const char *movement = criticalMovement(step.crit_flag)) {
		Node &stage = *the<Theatre>().stage();
		const auto effect = SceneEffect::create(CRITICAL, {.movement = movement});
		effect->setPosition(stage.size().width / 2, stage.size().height / 2 - BELOW_MESSAGES);
		stage.add(effect, LayerOrder::eULTips);
	}
}
