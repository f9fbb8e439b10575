#include "features/parkour/ParkourUI.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Obj.h"
#include "config/tables/MountCfg.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "features/login/LoginEvents.h"
#include "features/mount/MountController.h"
#include "features/parkour/ParkourController.h"
#include "features/parkour/ParkourResult.h"
#include "features/parkour/ParkourRetry.h"
#include "features/parkour/SpeedLines.h"
#include "hud/Joystick.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Mount.h"
#include "scene/map/MapView.h"
#include "ui/AlertManager.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"
#include <cmath>

namespace {
constexpr double DEFAULT_POWER = 100;
constexpr int STICK = 3000, STICK_PLACE = 3100, CHEST_BUTTONS = 4;
constexpr float CHEST = 0.72f;
// Position of the highest chest, relative to the width of the bar's picture. It is above 1 because the layout stretches
// that picture.
constexpr float HIGHEST_AT = 1.3f;
constexpr TextStyle MARK{.size = 14, .outline = 2}, GAIN{.size = 30, .outline = 2.4f};
constexpr const char *CHESTS[] = {"richang_lvbaoxiang", "richang_lanbaoxiang", "richang_zibaoxiang",
								  "richang_jinbaoxiang"}; // from the lowest chest to the highest

// A better trained mount has more power.
double powerLimit()
{
	const MountTrainRow *row = the<MountCfg>().getMountTrainListByLevel(the<MountController>().getMountInfo().train_lv);
	return row ? row->parkour_power_lim : DEFAULT_POWER;
}

const std::vector<ParkourScoreRow> *getLevelChests()
{
	const auto &level = the<ParkourController>().getRequestedLevelInfo();
	return level ? level->awardCfg : nullptr;
}

// Reduces the area in which the mount can be hit to its hooves. The rider is so tall that he would also touch obstacles
// in the lanes behind him.
void limitHitAreaToHooves(Mount &mount)
{
	mount.beAtkRect = {-60, 0, 120, 30};
}

std::string chestFrame(size_t place, bool open)
{
	return CHESTS[std::min(place, std::size(CHESTS) - 1)] + std::string(open ? "kai.png" : ".png");
}
}

ParkourUI::ParkourUI()
	: Hud("ui/parkour/zhujiemian", {{"onMenuItemExitClick", [this](int, Node &) { askToLeave(); }}}),
	  run(powerLimit(), getLevelChests())
{
	speedLines = &node("nodeWind").addNew<SpeedLines>();
	mJoystick = &blockWithTag(STICK).requireChild(STICK_PLACE).addNew<Joystick>();
	mRoleForceProgress = &node("nodeRoleForce").addNew<Gauge>("paoku_tilitiao.png");
	mRoleForceProgress->setAnchor({0, 0.5f});
	mRoleScoreProgress = &node<Gauge>("sprProcess");
	gainLabel = &addNew<Label>("", GAIN);
	placeChests();
	updateChests();
	showPower();
	if(const MainRole *rider = the<Game>().getMainRole(); rider && rider->riding.mount())
		limitHitAreaToHooves(*rider->riding.mount());
	mountSubscription = the<Event>().Register(ON_MOUNT_SUCCESS, limitHitAreaToHooves);
	disconnectSubscription = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] { pauseRun(); });
}

// ---------------------------------------------------------------- the chests

void ParkourUI::placeChests()
{
	const auto &all = run.getChests();
	const float end = HIGHEST_AT * mRoleScoreProgress->size().width;
	for(size_t i = 0; i < all.size(); i++) {
		const float x = end * all[i].score / run.getHighestRewardScore();
		node("nodeScoreLabelMarker").addNew<Label>(std::to_string(all[i].score) + text("parkour.score"), MARK).setX(x);
		chests.push_back(&node("nodeAwardSprMarker").addNew<Sprite>(chestFrame(i, false)));
		chests.back()->setX(x);
		chests.back()->setScale(CHEST);
	}
	for(int fromTop = 1; fromTop <= CHEST_BUTTONS; fromTop++) {
		auto &button = node<MenuItem>("btnChest" + std::to_string(fromTop));
		button.onTap = [this](int tag, MenuItem &) { showChestRewards(tag); };
		if(fromTop <= std::ssize(chests))
			button.setX(chests[chests.size() - fromTop]->position().x);
	}
}

void ParkourUI::showChestRewards(int indexFromTop)
{
	the<SoundManager>().playButtonClickEffect();
	const auto &all = run.getChests();
	AlertOK told{.inFights = true};
	if(indexFromTop >= 1 && indexFromTop <= std::ssize(all)) {
		const auto &chest = all[all.size() - indexFromTop];
		told.title = text("parkour.point_reward_title", chest.score);
		showGoodTips(chest.reward, *(told.nodeContent = std::make_shared<Node>()));
	}
	chestAlert = showAlert(std::move(told));
}

void ParkourUI::updateChests()
{
	mRoleScoreProgress->setPercent(100.0f * run.getScore() / run.getHighestRewardScore());
	for(size_t i = 0; i < chests.size(); i++)
		if(run.getChests()[i].achieved)
			chests[i]->setFrame(chestFrame(i, true));
}

// ---------------------------------------------------------------- the run

void ParkourUI::setInLoopMap(bool on)
{
	if(!on && mRunning)
		return finishRun(); // the hero has reached the end of the road
	mRunning = on;
}

void ParkourUI::updateGamepad(const std::set<std::string> &pressed)
{
	mJoystick->updateGamepadState(pressed);
}

void ParkourUI::updateView(double dt)
{
	if(!mRunning)
		return;
	const double speed = the<MapView>().getCurrentParkourSpeed();
	run.advance(dt, speed);
	speedLines->moveLines(dt, speed);
	showPower();
	if(const int distance = std::ceil(run.getDistance()); distance > shownDistance) {
		shownDistance = distance;
		node<Label>("parkourDistNode").setText(fillPlaceholders("%06d%s", {distance, text("parkour.dist")}));
	}
	if(run.isOver())
		offerRetryOrFinish();
}

void ParkourUI::battleEventListener(const BattleEvent &event)
{
	switch(event.type) {
	case EventType::eParkourPowerOnHold: return run.blockPowerLoss(event.value);
	case EventType::eParkourPower: run.powerChange(event.value); return showPower();
	case EventType::eParkourScore:
		if(!mRunning || event.value <= 0)
			return;
		run.addScore(event.value);
		node<Label>("parkourScoreNode").setText(fillPlaceholders("%06d", {run.getScore()}));
		showGainedPoints(event.value, *event.obj);
		return updateChests();
	default:;
	}
}

void ParkourUI::showPower()
{
	const int power = std::ceil(run.getPower());
	mRoleForceProgress->setPercent(100 * run.getPower() / run.getPowerLimit());
	if(power == shownPower)
		return;
	shownPower = power;
	node<Label>("ttfRoleForceVal").setText(fillPlaceholders("%d/%d", {power, int(run.getPowerLimit())}));
}

// Shows the points where the last coin was. Coins in quick succession are added up.
void ParkourUI::showGainedPoints(int points, const Obj &collectedObj)
{
	constexpr double STAYS = 0.35, RISES = 0.4;
	constexpr float OVER = 60, RISE = 50;
	gainedPoints = gainLabel->hasActions() ? gainedPoints + points : points;
	gainLabel->stopActions();
	gainLabel->setText("+" + std::to_string(gainedPoints));
	gainLabel->setColor(colorOnDarkBackground(Color::GOLDEN));
	gainLabel->setOpacity(255);
	gainLabel->setPosition(worldToLocal(the<Game>().getScreenPosition(collectedObj)) + Vec2{0, OVER});
	gainLabel->run(sequence(wait(STAYS), parallel(moveBy(RISES, {0, RISE}), fadeOut(RISES))));
}

// ---------------------------------------------------------------- the end of the run

void ParkourUI::pauseRun()
{
	mRunning = false;
	the<Game>().pause();
	if(const auto alert = chestAlert.lock(); alert && alert->isOnStage())
		hideAlert(alert); // the alert would cover the offer of a revival, which soon expires
}

void ParkourUI::askToLeave()
{
	if(isFinished)
		return the<ParkourController>().leave(); // the result hasn't opened, so leave without it
	// While the run is paused, the player can't leave. But if the run is paused by the alert below, show that alert
	// again, because another one may have replaced it.
	if(!mRunning && !isExitAlertOpen)
		return;
	pauseRun();
	isExitAlertOpen = true;
	showAlert(AlertOKCancel{.content = text("parkour.exit_confirm"),
							.inFights = true,
							.okCallback = whileAlive(*this, [this] { showResult(); }),
							.cancelCallback = whileAlive(*this, [this] {
								the<Game>().resume();
								mRunning = true;
								isExitAlertOpen = false;
							})});
}

void ParkourUI::offerRetryOrFinish()
{
	pauseRun();
	const auto &runner = the<ParkourController>();
	if(runner.getRebornCost() <= 0 || run.isHighestRewardReached())
		return finishRun();
	ParkourRetry::showDlg(
		ParkourRetry::Offer{.exit_cb = whileAlive(*this, [this] { finishRun(); }),
							.revive_cb = whileAlive(*this, [this] { continueRun(); }),
							.high_score_diff = std::max(0, runner.getHighestScore() - run.getScore())});
}

void ParkourUI::finishRun()
{
	pauseRun();
	the<BattleCourse>().alreadyFailed(); // this stops the scrolling road
	showResult();
}

void ParkourUI::continueRun()
{
	run.restorePower();
	showPower();
	the<Game>().resume();
	mRunning = true;
}

void ParkourUI::showResult()
{
	isFinished = true;
	ParkourResult::showDlg(run.getScore(), shownDistance, RewardItems(run.getRewards()));
}
