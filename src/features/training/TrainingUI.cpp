/*
 * Shows the training's experience and counts it up locally between two reports of the server. The
 * screen requests the report, and initUI() takes its seconds and experience as starting values. A
 * timer then adds one second and its experience per tick until the VIP level's limit is reached.
 * After a claim, initData() starts again from 0.
 */
#include "features/training/TrainingUI.h"
#include "battle/show/SceneEffect.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/role/RoleController.h"
#include "features/training/TrainingController.h"
#include "ui/Formats.h"

std::vector<int> TrainingUI::onPullData()
{
	the<TrainingController>().requestTrainingInfo();
	return replyCommandNumbers<OfflineTraining>();
}

void TrainingUI::initUI()
{
	constexpr int GLOW_EFFECT = 91, PETALS_EFFECT = 92;
	node("effectNode").add(SceneEffect::create(GLOW_EFFECT, {.removes = false}));
	node("effectNodeFly1").add(SceneEffect::create(PETALS_EFFECT, {.removes = false}));
	node("effectNodeFly2").add(SceneEffect::create(PETALS_EFFECT, {.removes = false}));

	onButton("getExperience", [] { the<TrainingController>().getExperience(); });
	keepSubscription(the<Event>().Register(ON_GET_EXP, [this] { updateUI(); }));

	const OfflineTraining &info = the<TrainingController>().trainingInfo();
	initData(info.acc_seconds, info.acc_exp);
	showProgress();
}

void TrainingUI::initData(int64_t initialSeconds, int64_t initialExp)
{
	seconds = initialSeconds;
	exp = initialExp;

	const auto &role = the<RoleController>();
	maxSeconds = the<TrainingController>().getMaxSec(role.get_vip());
	expPerSecond = the<TrainingController>().getExpPerSec(role.get_lv());
	node<Label>("maxSecondLabel").setText(format_time(maxSeconds));

	// A claim needs a new timer too, since tick() drops the old one at the limit.
	timer = the<Timers>().every(1, [this](double) { tick(); });
}

void TrainingUI::updateUI()
{
	initData(0, 0);
}

void TrainingUI::tick()
{
	// The limit is checked before counting. With a limit of 3600, the tick at 3599 still adds a
	// second, and the next one ends the timer.
	if(seconds >= maxSeconds) {
		timer = {};
		return;
	}
	seconds++;
	exp += expPerSecond;
	showProgress();
}

void TrainingUI::showProgress()
{
	// A limit of 0 would divide by zero. 2400 of 7200 seconds give 33.33: the label cuts this to
	// 33%, while the gauge gets the fraction and is kept within 0 to 100.
	const double percent = maxSeconds > 0 ? seconds * 100.0 / maxSeconds : 0;
	node<Label>("accExpLabel").setText(std::to_string(exp));
	node<Label>("accSecondLabel").setText(format_time(seconds));
	node<Label>("secPerLable").setText(std::to_string(int64_t(percent)) + "%");
	node<Gauge>("progress").setPercent(std::clamp(percent, 0.0, 100.0));
}
