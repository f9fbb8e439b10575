#include "features/training/TrainingUI.h"
#include "battle/show/SceneEffect.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/role/RoleController.h"
#include "features/training/TrainingController.h"
#include "ui/Formats.h"

namespace {
constexpr int GLOW = 91, PETALS = 92;
}

std::vector<int> TrainingUI::onPullData()
{
	the<TrainingController>().requestTrainingInfo();
	return replyCommandNumbers<SCMD13025>();
}

void TrainingUI::initUI()
{
	for(auto [place, effect] : {std::pair{"effectNode", GLOW}, {"effectNodeFly1", PETALS}, {"effectNodeFly2", PETALS}})
		node(place).add(SceneEffect::create(effect, {.removes = false}));
	onButton("getExperience", [] { the<TrainingController>().getExperience(); });
	keepSubscription(the<Event>().Register(ON_GET_EXP, [this] { updateUI(); }));
	const SCMD13025 &told = the<TrainingController>().trainingInfo();
	initData(told.acc_seconds, told.acc_exp);
	showProgress();
}

void TrainingUI::initData(int64_t fromSeconds, int64_t fromExp)
{
	const auto &role = the<RoleController>();
	seconds = fromSeconds;
	exp = fromExp;
	maxSeconds = the<TrainingController>().getMaxSec(role.get_vip());
	expPerSecond = the<TrainingController>().getExpPerSec(role.get_lv());
	node<Label>("maxSecondLabel").setText(format_time(maxSeconds));
	timer = the<Timers>().every(1, [this](double) { tick(); });
}

void TrainingUI::updateUI()
{
	initData(0, 0);
}

void TrainingUI::tick()
{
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
	const double percent = maxSeconds > 0 ? seconds * 100.0 / maxSeconds : 0;
	node<Label>("accExpLabel").setText(std::to_string(exp));
	node<Label>("accSecondLabel").setText(format_time(seconds));
	node<Label>("secPerLable").setText(std::to_string(int64_t(percent)) + "%");
	node<Gauge>("progress").setPercent(std::clamp(percent, 0.0, 100.0));
}
