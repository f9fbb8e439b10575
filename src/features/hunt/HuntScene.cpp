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
#include "ui/ScreenLock.h"
#include <cmath>
#include <utility>

namespace {
constexpr const char *DIGITS = "common_num_yellow_";
constexpr int CHESTS = 4, MARK = 80; // MARK is the id of an effect
constexpr struct {
	const char *sprite, *frame;
} CHEST[] = {{"sprlvbaoxiang", "richang_lvbaoxiang"},
			 {"sprlanbaoxiang", "richang_lanbaoxiang"},
			 {"sprzibaoxiang", "richang_zibaoxiang"},
			 {"sprjinbaoxiang", "richang_jinbaoxiang"}};
constexpr Size BAR{333, 14};
namespace Depth {
enum : int { bow = 8, mark = 9, sight = 10, points = 12 };
}
}

void HuntScene::initUI()
{
	hideTownWhileOpen();
	showHuntingGround();
	std::vector<Sprite *> digits;
	for(int i = 1; i <= 6; i++)
		digits.push_back(&node<Sprite>("spr_count_down_" + std::to_string(i)));
	clock = CountDown(DIGITS, digits);
	clock.update_display2(duration);
	auto &layer = node("objLayer");
	sightPosition = layer.bounds().middle();
	gallery = &layer.addNew<HuntGallery>(ground);
	bow = &layer.addNew<HuntBow>();
	bow->setDepth(Depth::bow);
	hitMark = &layer.addNew<Graph>(MARK);
	hitMark->setDepth(Depth::mark);
	hitMark->setVisible(false);
	hitMark->loadAnimate();
	node("sprSight").setDepth(Depth::sight);
	node<Label>("ttfNetPrice").setText(std::to_string(HuntController::NET_PRICE));
	placeChests();
	updatePointsDisplay();
	listenToInput();
}

// Stretches the picture of the hunting ground over the screen. The map has a layer for each ground.
void HuntScene::showHuntingGround()
{
	const auto map = the<TileMaps>().load("map/41990002.tmx");
	const auto picture = map ? map->createLayerNode(std::to_string(ground)) : nullptr;
	if(!picture)
		return;
	const Size screen = the<Theatre>().visibleSize();
	picture->setScale(screen.width / map->size().width, screen.height / map->size().height);
	node("bgLayer").add(picture);
}

void HuntScene::placeChests()
{
	chestPoints = the<HuntCfg>().getRequirePoint(ground);
	chestPoints.resize(CHESTS);
	const float from = node("sprPointBar").position().x;
	for(int i = 0; i < CHESTS; i++) {
		const std::string number = std::to_string(i + 1);
		const float x = from + BAR.width * chestPoints[i] / std::max(1, chestPoints.back());
		node<Label>("ttfRequirePoint" + number).setText(std::to_string(chestPoints[i]));
		for(Node *its : {&node("ttfRequirePoint" + number), &node(CHEST[i].sprite), &node("btnChest" + number)})
			its->setX(x);
		on("menuItemChest" + number, [this, i] { showChestReward(i); });
	}
}

void HuntScene::listenToInput()
{
	on("onBuyClick", [this] { buyNet(); });
	onButton("onConfirmCloseClick", [this] { askToLeave(); });
	auto &layer = node("objLayer");
	layer.addTouchListener({.began =
								[this](const Touch &touch) {
									aimAt(node("objLayer").worldToLocal(touch.at));
									return true;
								},
							.moved = [this](const Touch &touch) { aimAt(node("objLayer").worldToLocal(touch.at)); },
							.ended =
								[this](const Touch &touch) {
									node("sprSight").setVisible(false);
									if(!touch.cancelled)
										shootAt(node("objLayer").worldToLocal(touch.at));
								}});
	layer.everyFrame([this](double dt) { updateHunt(dt); });
}

// ---------------------------------------------------------------- start and end

void HuntScene::finishAnimation()
{
	constexpr double COUNT = 5, BREATH = 0.5;
	the<ScreenLock>().lockScreen();
	auto &digit = node<Sprite>("spr_count_down");
	digit.setVisible(true);
	CountDown("hunt_num_", {&digit}).start(COUNT, [this, &digit] {
		digit.run(sequence(wait(BREATH), call([this] { beginHunt(); })));
	});
}

void HuntScene::beginHunt()
{
	isStarted = true;
	node("nodeReady").setVisible(false);
	the<ScreenLock>().unlockScreen();
	startWavesAndClock(duration);
}

void HuntScene::startWavesAndClock(double seconds)
{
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
	showAlert(AlertOKCancel{.content = text("hunt.confirm_buy_time", HuntController::TIME_PRICE),
							.okCallback = [] { huntController().buy_extra_time(); },
							.cancelCallback = whileAlive(*this, [this] { showResult(); })});
}

void HuntScene::askToLeave()
{
	if(!isStarted)
		return;
	// The time is up, and the player is waiting for the reply to a purchase of more time.
	if(getSecondsLeft() <= 0)
		return showResult();
	showAlert(AlertOKCancel{.content = text("hunt.confirm_exit"), .okCallback = whileAlive(*this, [this] {
																	  clock.stop();
																	  clock.set_remain_time(0);
																	  gallery->stopWaves();
																	  showResult();
																  })});
}

// If the server doesn't answer in time, the player returns to the entrance.
void HuntScene::showResult()
{
	constexpr double PATIENCE = 6;
	HuntResult::showDlg(ground);
	node("bgLayer").run(sequence(wait(PATIENCE), call([] {
									 if(HuntResult *lost = HuntResult::getInstance(); lost && !lost->isBuilt()) {
										 the<Screens>().removeScreen(*lost);
										 showFailMsg(text("hunt.scmd13214_ret_5"));
										 HuntEntrance::showDlg();
									 }
								 })));
}

void HuntScene::destroy(bool)
{
	if(!isStarted)
		the<ScreenLock>().unlockScreen();
	clock.stop();
	node("objLayer").stopEveryFrameCallback();
}

// ---------------------------------------------------------------- the hunt

void HuntScene::updateHunt(double dt)
{
	const bool nets = huntController().areAnimalsFrozen();
	if(std::exchange(areAnimalsFrozen, nets) != nets)
		gallery->update_animals_state(areAnimalsFrozen ? AnimalState::FROZEN : AnimalState::NORMAL);
	showFreezeTime();
	handleKeys(dt);
	gallery->advanceTime(dt);
}

void HuntScene::showFreezeTime()
{
	node("nodeFrost").setVisible(areAnimalsFrozen);
	node<Label>("ttfFrozen")
		.setText(areAnimalsFrozen ? std::to_string(int(std::ceil(huntController().getFreezeSecondsLeft()))) : "");
}

void HuntScene::handleKeys(double dt)
{
	constexpr float SPEED = 620;
	const auto &pressed = the<Input>().pressedButtons();
	const auto held = [&](const char *button) { return pressed.contains(button); };
	const int across = held("right") - held("left"), up = held("up") - held("down");
	const Size screen = the<Theatre>().visibleSize();
	const float way = SPEED * dt;
	if(isAlertActive())
		return;
	if(across || up)
		aimAt({std::clamp(sightPosition.x + across * way, 0.0f, screen.width),
			   std::clamp(sightPosition.y + up * way, 0.0f, screen.height)});
	if(!std::exchange(wasAttackPressed, held("buttonB")) && wasAttackPressed)
		shootAt(sightPosition);
	if(!std::exchange(wasNetPressed, held("buttonX")) && wasNetPressed && isStarted)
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
	constexpr double COOL_DOWN = 0.1, SHOWN = 0.08, SLACK = 1e-6;
	const double now = the<GameClock>().timeSinceAppStart();
	if(getSecondsLeft() <= 0 || now < nextShotTime - SLACK)
		return;
	nextShotTime = now + COOL_DOWN;
	sightPosition = target;
	hitMark->setPosition(target);
	hitMark->stopActions();
	hitMark->run(sequence(::show(), wait(SHOWN), ::hide()));
	bow->shootAt(target);
	if(const HuntAnimalRow *killed = gallery->shootAt(target)) {
		huntController().add_kill(killed->id, killed->point);
		updatePointsDisplay();
		showPointsGained(target, killed->point);
	}
}

void HuntScene::showPointsGained(Vec2 position, int points)
{
	constexpr float ABOVE = 50;
	constexpr double RISES = 0.5;
	const auto gain = getArtNum(DIGITS, points);
	gain->setAnchor({0.5f, 0});
	gain->passOpacityToChildren(true);
	gain->setPosition(position + Vec2{0, ABOVE});
	node("objLayer").add(gain, Depth::points);
	gain->run(sequence(parallel(moveBy(RISES, {0, ABOVE}), fadeOut(RISES)), removeSelf()));
}

void HuntScene::updatePointsDisplay()
{
	const int points = huntController().get_round_points(), full = std::max(1, chestPoints.back());
	auto &bar = node("sprPointBar");
	bar.setSize({BAR.width * std::min(points, full) / full, BAR.height});
	bar.setVisible(points > 0);
	node<Label>("ttfPoints").setText(std::to_string(points));
	for(int i = 0; i < CHESTS; i++)
		node<Sprite>(CHEST[i].sprite)
			.setFrame(CHEST[i].frame + std::string(points >= chestPoints[i] ? "kai.png" : ".png"));
}

void HuntScene::showChestReward(int chestIndex) const
{
	the<SoundManager>().playButtonClickEffect();
	const RewardItems all(the<HuntCfg>().getRewardByPoint(chestPoints[chestIndex], ground));
	const auto inside = std::make_shared<Node>();
	if(chestIndex < std::ssize(all))
		showGoodTips({all[chestIndex]}, *inside);
	showAlert(AlertOK{.title = text("hunt.point_reward_title", chestPoints[chestIndex]), .nodeContent = inside});
}

void HuntScene::buyNet() const
{
	if(getSecondsLeft() > 0)
		huntController().buy_net();
	else
		showFailMsg(text("hunt.game_is_over"));
}
