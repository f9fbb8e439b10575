/*
 * Runs a hunt from the countdown before it to the opening of the result. finishAnimation locks the
 * screen and counts down, then beginHunt unlocks it and starts the waves and the clock. In each
 * frame updateHunt passes the freeze state, the keys and the elapsed time on. Touches and keys
 * both end in aimAt and shootAt, which share one sight position and one cooldown. When the time is
 * up, the player either buys more or goes on to the result.
 */
#include "features/hunt/HuntScene.h"
#include "config/tables/HuntCfg.h"
#include "core/GameClock.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "engine/TileMap.h"
#include "features/hunt/HuntBow.h"
#include "features/hunt/HuntController.h"
#include "features/hunt/HuntEntrance.h"
#include "features/hunt/HuntResult.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/ScreenLock.h"
#include <cmath>

namespace {
constexpr const char *DIGIT_PICTURES = "common_num_yellow_";
constexpr int HIT_MARK_EFFECT = 80;
constexpr int CHESTS = 4;
constexpr struct {
	const char *sprite, *frame;
} CHEST_PICTURES[CHESTS] = {{"sprlvbaoxiang", "richang_lvbaoxiang"},
							{"sprlanbaoxiang", "richang_lanbaoxiang"},
							{"sprzibaoxiang", "richang_zibaoxiang"},
							{"sprjinbaoxiang", "richang_jinbaoxiang"}};
constexpr Size POINT_BAR_SIZE{333, 14};

namespace Depth {
enum : int { bow = 8, mark = 9, sight = 10, points = 12 };
}
}

void HuntScene::initUI()
{
	constexpr int CLOCK_DIGITS = 6;
	hideTownWhileOpen();
	showHuntingGround();

	std::vector<Sprite *> digits;
	for(int i = 1; i <= CLOCK_DIGITS; i++)
		digits.push_back(&node<Sprite>("spr_count_down_" + std::to_string(i)));
	clock = CountDown(DIGIT_PICTURES, digits);
	// This only displays the full time. The clock starts in beginHunt.
	clock.update_display2(duration);

	auto &layer = node("objLayer");
	// The keys move the sight from its last position, so it needs a start before the first touch.
	sightPosition = layer.bounds().middle();
	gallery = &layer.addNew<HuntGallery>(ground);
	bow = &layer.addNew<HuntBow>();
	bow->setDepth(Depth::bow);
	hitMark = &layer.addNew<Graph>(HIT_MARK_EFFECT);
	hitMark->setDepth(Depth::mark);
	hitMark->setVisible(false);
	hitMark->loadAnimate();
	node("sprSight").setDepth(Depth::sight);

	node<Label>("ttfNetPrice").setText(std::to_string(HuntController::NET_PRICE));
	// This must come before updatePointsDisplay, which reads the last entry of chestPoints and
	// would find the vector empty.
	placeChests();
	updatePointsDisplay();
	listenToInput();
}

void HuntScene::resizeStage()
{
	DialogUI::resizeStage();
	scaleBlocksToScreen(node("nodeFrost"));
}

// Stretches the picture of the hunting ground over the screen. The map has a layer for each ground.
void HuntScene::showHuntingGround()
{
	const auto map = the<TileMaps>().load("map/41990002.tmx");
	const auto picture = map ? map->createLayerNode(std::to_string(ground)) : nullptr;
	// Without the map or a layer for this ground, the hunt goes on without the picture.
	if(!picture)
		return;

	const Size screen = the<Theatre>().visibleSize();
	// Width and height are scaled separately, so the picture fills the screen but its proportions
	// may change.
	picture->setScale(screen.width / map->size().width, screen.height / map->size().height);
	node("bgLayer").add(picture);
}

void HuntScene::placeChests()
{
	chestPoints = the<HuntCfg>().getRequirePoint(ground);
	// Later code relies on exactly four entries. Missing ones become 0, and a chest at 0 points
	// counts as open from the start.
	chestPoints.resize(CHESTS);
	const float barX = node("sprPointBar").position().x;
	for(int i = 0; i < CHESTS; i++) {
		const std::string number = std::to_string(i + 1);
		node<Label>("ttfRequirePoint" + number).setText(std::to_string(chestPoints[i]));

		// The last chest stands at the full width of the bar, the others in proportion: if the
		// last needs 100 points, one for 50 stands 166.5 to the right of barX. The lower limit of
		// 1 prevents a division by zero.
		const float chestX = barX + POINT_BAR_SIZE.width * chestPoints[i] / std::max(1, chestPoints.back());
		node("ttfRequirePoint" + number).setX(chestX);
		node(CHEST_PICTURES[i].sprite).setX(chestX);
		node("btnChest" + number).setX(chestX);
		on("menuItemChest" + number, [this, i] { showChestReward(i); });
	}
}

void HuntScene::listenToInput()
{
	on("onBuyClick", [this] { buyNet(); });
	onButton("onConfirmCloseClick", [this] { askToLeave(); });

	auto &layer = node("objLayer");
	const auto onBegan = [this, &layer](const Touch &touch) {
		aimAt(layer.worldToLocal(touch.at));
		return true;
	};
	const auto onMoved = [this, &layer](const Touch &touch) { aimAt(layer.worldToLocal(touch.at)); };
	// The shot falls when the finger is lifted, so the aim can be corrected by dragging. A
	// cancelled touch hides the sight without a shot.
	const auto onEnded = [this, &layer](const Touch &touch) {
		node("sprSight").setVisible(false);
		if(!touch.cancelled)
			shootAt(layer.worldToLocal(touch.at));
	};
	layer.addTouchListener({.began = onBegan, .moved = onMoved, .ended = onEnded});
	layer.everyFrame([this](double dt) { updateHunt(dt); });
}

// ---------------------------------------------------------------- start and end

void HuntScene::finishAnimation()
{
	// After the five counted seconds, another half second passes before the hunt begins.
	constexpr double COUNTED_SECONDS = 5, PAUSE_BEFORE_START = 0.5;
	the<ScreenLock>().lockScreen();
	auto &digit = node<Sprite>("spr_count_down");
	digit.setVisible(true);
	CountDown("hunt_num_", {&digit}).start(COUNTED_SECONDS, [this, &digit] {
		digit.run(sequence(wait(PAUSE_BEFORE_START), call([this] { beginHunt(); })));
	});
}

void HuntScene::beginHunt()
{
	// From here on, the exit button and the net key react, and destroy no longer has to release
	// the screen lock.
	isStarted = true;
	node("nodeReady").setVisible(false);
	the<ScreenLock>().unlockScreen();
	startWavesAndClock(duration);
}

void HuntScene::startWavesAndClock(double seconds)
{
	// The gallery keeps its wave number and its running animals, so bought time continues with the
	// next wave and not with the first.
	gallery->startWaves();
	clock.start(
		seconds, [this] { onTimeUp(); }, CountDown::HUNDREDTHS);
}

void HuntScene::restartScene(double seconds)
{
	startWavesAndClock(seconds);
}

void HuntScene::onTimeUp()
{
	gallery->stopWaves();
	// The scene may be gone when the player answers, so the callback that uses it is wrapped in
	// whileAlive. The purchase needs only the controller.
	showAlert(AlertOKCancel{.content = text("hunt.confirm_buy_time", HuntController::TIME_PRICE),
							.okCallback = [] { the<HuntController>().buy_extra_time(); },
							.cancelCallback = whileAlive(*this, [this] { showResult(); })});
}

void HuntScene::askToLeave()
{
	if(!isStarted)
		return;
	// The time is up, and the player is waiting for the reply to a purchase of more time.
	if(getSecondsLeft() <= 0)
		return showResult();

	const auto endHunt = whileAlive(*this, [this] {
		clock.stop();
		// With 0 seconds left, shootAt and buyNet refuse from now on, and another press of the
		// exit button leads to the result without a question.
		clock.set_remain_time(0);
		gallery->stopWaves();
		showResult();
	});
	showAlert(AlertOKCancel{.content = text("hunt.confirm_exit"), .okCallback = endHunt});
}

// If the server doesn't answer in time, the player returns to the entrance.
void HuntScene::showResult()
{
	constexpr double LONGEST_WAIT = 6; // seconds
	HuntResult::showDlg(ground);
	// It captures nothing and looks the result up after the wait. Only a result that exists but
	// isn't built yet is still waiting; in the other cases there is nothing to do.
	const auto stopWaiting = [] {
		HuntResult *result = HuntResult::getInstance();
		const bool isWaiting = result && !result->isBuilt();
		if(!isWaiting)
			return;
		the<Screens>().removeScreen(*result);
		showFailMsg(text("hunt.scmd13214_ret_5"));
		HuntEntrance::showDlg();
	};
	node("bgLayer").run(sequence(wait(LONGEST_WAIT), call(stopWaiting)));
}

void HuntScene::destroy(bool)
{
	// If the scene closes during the countdown, beginHunt never runs, and the lock from
	// finishAnimation would stay.
	if(!isStarted)
		the<ScreenLock>().unlockScreen();
	// The clock and the frame callback both call into this scene, so they must end with it.
	clock.stop();
	node("objLayer").stopEveryFrameCallback();
}

// ---------------------------------------------------------------- the hunt

void HuntScene::updateHunt(double dt)
{
	// The gallery is told only when the state changes. This happens before advanceTime, so the
	// steps of this frame already run with the new state.
	const bool wereAnimalsFrozen = areAnimalsFrozen;
	areAnimalsFrozen = the<HuntController>().areAnimalsFrozen();
	if(areAnimalsFrozen != wereAnimalsFrozen)
		gallery->update_animals_state(areAnimalsFrozen ? AnimalState::FROZEN : AnimalState::NORMAL);

	showFreezeTime();
	handleKeys(dt);
	gallery->advanceTime(dt);
}

void HuntScene::showFreezeTime()
{
	node("nodeFrost").setVisible(areAnimalsFrozen);
	std::string seconds;
	// Rounding up shows 2.1 seconds as 3 and 0.3 as 1.
	if(areAnimalsFrozen)
		seconds = std::to_string(int(std::ceil(the<HuntController>().getFreezeSecondsLeft())));
	node<Label>("ttfFrozen").setText(seconds);
}

void HuntScene::handleKeys(double dt)
{
	constexpr float SIGHT_SPEED = 620;
	// Without this, keys pressed while an alert is open would also aim and shoot behind it.
	if(isAlertActive())
		return;

	const auto &pressedButtons = the<Input>().pressedButtons();
	const auto isPressed = [&](const char *button) { return pressedButtons.contains(button); };
	// The difference is -1, 0 or 1, so opposite keys cancel each other out.
	const int directionX = isPressed("right") - isPressed("left");
	const int directionY = isPressed("up") - isPressed("down");
	if(directionX || directionY) {
		const Size screen = the<Theatre>().visibleSize();
		// The distance follows the length of the frame: 1/60 second moves the sight by about 10.3.
		// On a diagonal it moves that far along both axes.
		const float distance = SIGHT_SPEED * dt;
		aimAt({std::clamp(sightPosition.x + directionX * distance, 0.0f, screen.width),
			   std::clamp(sightPosition.y + directionY * distance, 0.0f, screen.height)});
	}

	// Only the change from released to pressed counts, so a held button shoots once. The old state
	// must be read before the next line overwrites it.
	const bool startsAttack = isPressed("buttonB") && !wasAttackPressed;
	wasAttackPressed = isPressed("buttonB");
	if(startsAttack)
		shootAt(sightPosition);

	// This works like the attack button. isStarted is tested here because buyNet itself looks only
	// at the time left.
	const bool startsNet = isPressed("buttonX") && !wasNetPressed;
	wasNetPressed = isPressed("buttonX");
	if(startsNet && isStarted)
		buyNet();
}

void HuntScene::aimAt(Vec2 target)
{
	sightPosition = target;
	node("sprSight").setPosition(target);
	node("sprSight").setVisible(true);
	bow->aimAt(target);
}

void HuntScene::shootAt(Vec2 target)
{
	constexpr double COOLDOWN = 0.1, MARK_DURATION = 0.08; // seconds
	constexpr double ROUNDING_ERROR = 1e-6;
	const double now = the<GameClock>().timeSinceAppStart();
	// A shot during the cooldown is dropped, not saved for later. The tolerance accepts one that
	// rounding puts just before the end of the cooldown.
	if(getSecondsLeft() <= 0 || now < nextShotTime - ROUNDING_ERROR)
		return;
	nextShotTime = now + COOLDOWN;

	sightPosition = target;
	hitMark->setPosition(target);
	// If the sequence of the previous shot is still running, its hide would cut the new mark
	// short.
	hitMark->stopActions();
	hitMark->run(sequence(::show(), wait(MARK_DURATION), ::hide()));
	bow->shootAt(target);

	// Null stands for a miss, a dead target and a hit that didn't kill, so only kills bring
	// points.
	if(const HuntAnimalRow *killedAnimal = gallery->shootAt(target)) {
		the<HuntController>().add_kill(killedAnimal->id, killedAnimal->point);
		updatePointsDisplay();
		showPointsGained(target, killedAnimal->point);
	}
}

void HuntScene::showPointsGained(Vec2 position, int points)
{
	constexpr Vec2 ABOVE_ANIMAL{0, 50}, RISE{0, 50};
	constexpr double DURATION = 0.5;
	const auto number = getArtNum(DIGIT_PICTURES, points);
	number->setAnchor({0.5f, 0});
	number->passOpacityToChildren(true);
	number->setPosition(position + ABOVE_ANIMAL);
	node("objLayer").add(number, Depth::points);
	// The number rises and fades at the same time, then removes itself, so nothing has to keep
	// track of it.
	number->run(sequence(parallel(moveBy(DURATION, RISE), fadeOut(DURATION)), removeSelf()));
}

void HuntScene::updatePointsDisplay()
{
	const int points = the<HuntController>().get_round_points();
	const int pointsOfFullBar = std::max(1, chestPoints.back());
	auto &bar = node("sprPointBar");
	// Points beyond the last chest leave the bar full. If that chest needs 100, 40 points give a
	// width of 133.2, and 250 points give 333.
	bar.setSize({POINT_BAR_SIZE.width * std::min(points, pointsOfFullBar) / pointsOfFullBar, POINT_BAR_SIZE.height});
	bar.setVisible(points > 0);
	node<Label>("ttfPoints").setText(std::to_string(points));

	for(int i = 0; i < CHESTS; i++) {
		const bool isOpen = points >= chestPoints[i];
		const std::string frame = CHEST_PICTURES[i].frame;
		// An open chest uses the frame name with "kai" added, as in "richang_lvbaoxiangkai.png".
		node<Sprite>(CHEST_PICTURES[i].sprite).setFrame(frame + (isOpen ? "kai.png" : ".png"));
	}
}

void HuntScene::showChestReward(int chestIndex) const
{
	the<SoundManager>().playButtonClickEffect();
	// The rewards of all chests up to this one. Each chest contains one reward.
	const RewardItems rewards(the<HuntCfg>().getRewardByPoint(chestPoints[chestIndex], ground));
	const auto rewardIcon = std::make_shared<Node>();
	// The table may give fewer rewards than there are chests. Then the alert opens with an empty
	// node.
	if(chestIndex < std::ssize(rewards))
		showGoodTips({rewards[chestIndex]}, *rewardIcon);
	showAlert(AlertOK{.title = text("hunt.point_reward_title", chestPoints[chestIndex]), .nodeContent = rewardIcon});
}

void HuntScene::buyNet() const
{
	if(getSecondsLeft() > 0)
		the<HuntController>().buy_net();
	else
		showFailMsg(text("hunt.game_is_over"));
}
