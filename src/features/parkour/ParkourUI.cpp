/*
 * Drives one run from its first frame to the result screen. updateView() moves the ParkourRun
 * forward by the map's speed, battle events add power and points to it, and the gauges, labels and
 * chests are redrawn from it. mRunning gates this: setInLoopMap() switches it on, pauseRun() off.
 * A run ends when the road does, when ParkourRun says it is over, or when the player confirms
 * leaving, and all three ways lead to showResult().
 */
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
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Mount.h"
#include "scene/map/MapView.h"
#include "ui/AlertManager.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"
#include <cmath>

namespace {
// From the lowest chest to the highest
constexpr struct ChestImages {
	const char *closed, *open;
} CHEST_IMAGES[] = {{"richang_lvbaoxiang.png", "richang_lvbaoxiangkai.png"},
					{"richang_lanbaoxiang.png", "richang_lanbaoxiangkai.png"},
					{"richang_zibaoxiang.png", "richang_zibaoxiangkai.png"},
					{"richang_jinbaoxiang.png", "richang_jinbaoxiangkai.png"}};

// A better trained mount has more power.
double getPowerLimit()
{
	// Applies when the table has no row for the mount's training level.
	constexpr double DEFAULT_POWER = 100;
	const MountTrainRow *row = the<MountCfg>().getMountTrainListByLevel(the<MountController>().getMountInfo().train_lv);
	return row ? row->parkour_power_lim : DEFAULT_POWER;
}

// Null without level info, so ParkourRun has to cope with a missing chest list.
const std::vector<ParkourScoreRow> *getLevelChests()
{
	const auto &level = the<ParkourController>().getRequestedLevelInfo();
	return level ? level->awardCfg : nullptr;
}

// Reduces the area in which the mount can be hit to its hooves. The rider is so tall that he would also touch obstacles
// in the lanes behind him.
void limitHitAreaToHooves(Mount &mount)
{
	// 120 wide and centred on the mount's origin, from -60 to 60, but only 30 high.
	mount.beAtkRect = {-60, 0, 120, 30};
}

// Chests beyond the last picture reuse it: with four pairs of pictures, index 4 gets those of
// index 3.
const ChestImages &getChestImages(size_t index)
{
	return CHEST_IMAGES[std::min(index, std::size(CHEST_IMAGES) - 1)];
}
}

ParkourUI::ParkourUI()
	: Hud("ui/parkour/zhujiemian", {{"onMenuItemExitClick", [this](int, Node &) { askToLeave(); }}}),
	  run(getPowerLimit(), getLevelChests())
{
	constexpr int JOYSTICK_BLOCK_TAG = 3000, JOYSTICK_PARENT_TAG = 3100;
	speedLines = &node("nodeWind").addNew<SpeedLines>();
	mJoystick = &blockWithTag(JOYSTICK_BLOCK_TAG).requireChild(JOYSTICK_PARENT_TAG).addNew<Joystick>();
	mRoleForceProgress = &node("nodeRoleForce").addNew<Gauge>("paoku_tilitiao.png");
	mRoleForceProgress->setAnchor({0, 0.5f});
	mRoleScoreProgress = &node<Gauge>("sprProcess");
	gainLabel = &addNew<Label>("", TextStyle{.size = 30, .outline = 2.4f});
	placeChests();
	updateChests();
	showPower();

	// The rider may be mounted before this HUD exists, and then the event has already passed. The
	// subscription covers mounts that appear later.
	const MainRole *rider = the<Game>().getMainRole();
	if(rider && rider->riding.mount())
		limitHitAreaToHooves(*rider->riding.mount());
	mountSubscription = the<Event>().Register(ON_MOUNT_SUCCESS, limitHitAreaToHooves);
	disconnectSubscription = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] { pauseRun(); });
}

// ---------------------------------------------------------------- the chests

void ParkourUI::placeChests()
{
	// Position of the highest chest, relative to the width of the bar's picture. It is above 1 because the layout
	// stretches that picture.
	constexpr float HIGHEST_CHEST_SHARE = 1.3f;
	constexpr TextStyle SCORE_STYLE{.size = 14, .outline = 2};
	const auto &rewardChests = run.getChests();
	// With a bar 200 wide, the highest chest is at 260, and a chest for half of the highest score
	// at 130. The float comes first in the product below, so no fraction is lost in an integer
	// division.
	const float highestX = HIGHEST_CHEST_SHARE * mRoleScoreProgress->size().width;
	for(size_t index = 0; index < rewardChests.size(); index++) {
		const int score = rewardChests[index].score;
		const float x = highestX * score / run.getHighestRewardScore();
		const std::string scoreText = std::to_string(score) + text("parkour.score");
		node("nodeScoreLabelMarker").addNew<Label>(scoreText, SCORE_STYLE).setX(x);

		auto &chest = node("nodeAwardSprMarker").addNew<Sprite>(getChestImages(index).closed);
		chest.setX(x);
		chest.setScale(0.72f);
		chests.push_back(&chest);
	}

	// The button of the highest chest has the number and the tag 1.
	constexpr int BUTTONS = 4;
	// Buttons count from the top, while `chests` starts with the lowest. With three chests, button
	// 1 belongs to chests[2], and button 4 stays where the layout put it. The check also keeps the
	// unsigned index from wrapping below zero.
	for(int positionFromTop = 1; positionFromTop <= BUTTONS; positionFromTop++) {
		auto &button = node<MenuItem>("btnChest" + std::to_string(positionFromTop));
		button.onTap = [this](int tag, MenuItem &) { showChestRewards(tag); };
		if(positionFromTop <= std::ssize(chests))
			button.setX(chests[chests.size() - positionFromTop]->position().x);
	}
}

// The argument is the tag of the tapped button. A tag without a chest opens an alert that has
// neither title nor rewards.
void ParkourUI::showChestRewards(int positionFromTop)
{
	the<SoundManager>().playButtonClickEffect();
	const auto &rewardChests = run.getChests();
	AlertOK alert{.inFights = true};
	if(positionFromTop >= 1 && positionFromTop <= std::ssize(rewardChests)) {
		const auto &chest = rewardChests[rewardChests.size() - positionFromTop];
		alert.title = text("parkour.point_reward_title", chest.score);
		alert.nodeContent = std::make_shared<Node>();
		showGoodTips(chest.reward, *alert.nodeContent);
	}
	// Kept so that pauseRun() can close the alert. The pointer is weak, so it doesn't keep a
	// closed alert alive.
	chestAlert = showAlert(std::move(alert));
}

void ParkourUI::updateChests()
{
	// The bar is full at the score of the highest chest: 250 of 1000 points fill 25 percent.
	mRoleScoreProgress->setPercent(100.0f * run.getScore() / run.getHighestRewardScore());
	for(size_t index = 0; index < chests.size(); index++)
		if(run.getChests()[index].achieved)
			chests[index]->setFrame(getChestImages(index).open);
}

// ---------------------------------------------------------------- the run

void ParkourUI::setInLoopMap(bool on)
{
	// Only an active run can be finished from here. pauseRun() clears mRunning, so a later call
	// with `false` doesn't open the result a second time.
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
	// Before the start and during a pause, the distance, the power and the lines all stand still.
	if(!mRunning)
		return;
	const double speed = the<MapView>().getCurrentParkourSpeed();
	run.advance(dt, speed);
	speedLines->moveLines(dt, speed);
	showPower();

	// Rounded up, so 12.1 is shown as 000013. The label is set only when the whole number grows,
	// and showResult() passes on the same number.
	const int distance = std::ceil(run.getDistance());
	if(distance > shownDistance) {
		shownDistance = distance;
		node<Label>("parkourDistNode").setText(fillPlaceholders("%06d%s", {distance, text("parkour.dist")}));
	}

	// Both outcomes call pauseRun(), which clears mRunning, so the next frame doesn't make the
	// offer again.
	if(run.isOver())
		offerRetryOrFinish();
}

void ParkourUI::battleEventListener(const BattleEvent &event)
{
	switch(event.type) {
	case EventType::eParkourPowerOnHold: return run.blockPowerLoss(event.value);
	case EventType::eParkourPower: run.powerChange(event.value); return showPower();
	case EventType::eParkourScore:
		// Points that arrive during a pause are dropped, whereas the power events above count at
		// any time. An event that gets past this check must have an `obj`, because the label is
		// placed there.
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
	// Rounded up, so 0.4 is shown as 1, and 0 appears only once no power is left. The gauge
	// follows the exact value on each call, but the label changes only with the whole number. The
	// initial -1 of shownPower makes the first call fill the label.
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
	constexpr double FADE_DELAY = 0.35, FADE_SECONDS = 0.4;
	constexpr float HEIGHT_ABOVE_COIN = 60, RISE = 50;
	// The label has actions until it has faded out, 0.75 seconds after the last coin. Coins of 10
	// and 5 points within that time show +15; after a longer gap the second one shows +5. This
	// must be read before stopActions() below.
	const bool isStillVisible = gainLabel->hasActions();
	gainedPoints = isStillVisible ? gainedPoints + points : points;

	gainLabel->stopActions();
	gainLabel->setText("+" + std::to_string(gainedPoints));
	gainLabel->setColor(colorOnDarkBackground(Color::GOLDEN));
	// An interrupted fade leaves the label partly transparent.
	gainLabel->setOpacity(255);
	const Vec2 coinPosition = worldToLocal(the<Game>().getScreenPosition(collectedObj));
	gainLabel->setPosition(coinPosition + Vec2{0, HEIGHT_ABOVE_COIN});
	gainLabel->run(sequence(wait(FADE_DELAY), parallel(moveBy(FADE_SECONDS, {0, RISE}), fadeOut(FADE_SECONDS))));
}

// ---------------------------------------------------------------- the end of the run

void ParkourUI::pauseRun()
{
	// The flag stops this HUD's own updates, and GameSpeed the time of the game. continueRun() and
	// the cancelled exit alert undo both.
	mRunning = false;
	the<GameSpeed>().pause();
	const auto alert = chestAlert.lock();
	if(alert && alert->isOnStage())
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
	// Only cancelling resumes the run. Confirming goes straight to the result while the game is
	// still paused. Both callbacks use this HUD, hence whileAlive().
	const auto resumeRun = [this] {
		the<GameSpeed>().resume();
		mRunning = true;
		isExitAlertOpen = false;
	};
	showAlert(AlertOKCancel{.content = text("parkour.exit_confirm"),
							.inFights = true,
							.okCallback = whileAlive(*this, [this] { showResult(); }),
							.cancelCallback = whileAlive(*this, resumeRun)});
}

void ParkourUI::offerRetryOrFinish()
{
	pauseRun();
	const auto &controller = the<ParkourController>();
	// A missing price counts as 0, and then no revival is offered. Nor is it once the highest
	// reward is reached, because more points would open no further chest.
	const bool canRevive = controller.getRebornCost().value_or(0) > 0;
	if(!canRevive || run.isHighestRewardReached())
		return finishRun();
	// The points still missing to the player's record: with a record of 5000 and a score of 4200
	// it is 800, and with a score of 6000 it is 0.
	ParkourRetry::showDlg(
		ParkourRetry::Offer{.exit_cb = whileAlive(*this, [this] { finishRun(); }),
							.revive_cb = whileAlive(*this, [this] { continueRun(); }),
							.high_score_diff = std::max(0, controller.getHighestScore() - run.getScore())});
}

void ParkourUI::finishRun()
{
	// Comes first, so that mRunning is already false when the road stops and setInLoopMap(false)
	// can't finish the run again.
	pauseRun();
	the<BattleOutcome>().alreadyFailed(); // this stops the scrolling road
	showResult();
}

void ParkourUI::continueRun()
{
	// The power is restored before mRunning is set, so updateView() never continues with the
	// used-up power.
	run.restorePower();
	showPower();
	the<GameSpeed>().resume();
	mRunning = true;
}

void ParkourUI::showResult()
{
	// From now on, the exit button leaves at once instead of asking.
	isFinished = true;
	ParkourResult::showDlg(run.getScore(), shownDistance, RewardItems(run.getRewards()));
}
