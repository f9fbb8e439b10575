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
	showGround();
	std::vector<Sprite *> digits;
	for(int i = 1; i <= 6; i++)
		digits.push_back(&node<Sprite>("spr_count_down_" + std::to_string(i)));
	clock = CountDown(DIGITS, digits);
	clock.update_display2(duration);
	auto &layer = node("objLayer");
	sight = layer.bounds().middle();
	gallery = &layer.addNew<HuntGallery>(ground);
	bow = &layer.addNew<HuntBow>();
	bow->setDepth(Depth::bow);
	mark = &layer.addNew<Graph>(MARK);
	mark->setDepth(Depth::mark);
	mark->setVisible(false);
	mark->loadAnimate();
	node("sprSight").setDepth(Depth::sight);
	node<Label>("ttfNetPrice").setText(std::to_string(HuntController::NET_PRICE));
	placeChests();
	updatePointsDisplay();
	listen();
}

// The map has a layer for each hunting ground. The picture of this layer is stretched over the screen.
void HuntScene::showGround()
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
	thresholds = the<HuntCfg>().getRequirePoint(ground);
	thresholds.resize(CHESTS);
	const float from = node("sprPointBar").position().x;
	for(int i = 0; i < CHESTS; i++) {
		const std::string number = std::to_string(i + 1);
		const float x = from + BAR.width * thresholds[i] / std::max(1, thresholds.back());
		node<Label>("ttfRequirePoint" + number).setText(std::to_string(thresholds[i]));
		for(Node *its : {&node("ttfRequirePoint" + number), &node(CHEST[i].sprite), &node("btnChest" + number)})
			its->setX(x);
		on("menuItemChest" + number, [this, i] { tellChest(i); });
	}
}

void HuntScene::listen()
{
	on("onBuyClick", [this] { castNet(); });
	onButton("onConfirmCloseClick", [this] { askToLeave(); });
	auto &layer = node("objLayer");
	layer.addTouchListener({.began =
								[this](const Touch &touch) {
									aim(node("objLayer").worldToLocal(touch.at));
									return true;
								},
							.moved = [this](const Touch &touch) { aim(node("objLayer").worldToLocal(touch.at)); },
							.ended =
								[this](const Touch &touch) {
									node("sprSight").setVisible(false);
									if(!touch.cancelled)
										shoot(node("objLayer").worldToLocal(touch.at));
								}});
	layer.everyFrame([this](double dt) { advance(dt); });
}

// ---------------------------------------------------------------- start and end

void HuntScene::finishAnimation()
{
	constexpr double COUNT = 5, BREATH = 0.5;
	the<ScreenLock>().lockScreen();
	auto &digit = node<Sprite>("spr_count_down");
	digit.setVisible(true);
	CountDown("hunt_num_", {&digit}).start(COUNT, [this, &digit] {
		digit.run(sequence(wait(BREATH), call([this] { begin(); })));
	});
}

void HuntScene::begin()
{
	started = true;
	node("nodeReady").setVisible(false);
	the<ScreenLock>().unlockScreen();
	run(duration);
}

void HuntScene::run(double seconds)
{
	gallery->startWaves();
	clock.start(
		seconds, [this] { timeIsUp(); }, CountDown::HUNDREDTHS);
}

void HuntScene::restartScene(double seconds)
{
	run(seconds);
}

void HuntScene::timeIsUp()
{
	gallery->stopWaves();
	showAlert(AlertOKCancel{.content = text("hunt.confirm_buy_time", HuntController::TIME_PRICE),
							.okCallback = [] { hunter().buy_extra_time(); },
							.cancelCallback = whileAlive(*this, [this] { showResult(); })});
}

void HuntScene::askToLeave()
{
	if(!started)
		return;
	if(getTimeLeft() <= 0)
		return showResult(); // the player has bought more time, but the reply hasn't come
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
	if(!started)
		the<ScreenLock>().unlockScreen();
	clock.stop();
	node("objLayer").stopEveryFrame();
}

// ---------------------------------------------------------------- the hunt

void HuntScene::advance(double dt)
{
	const bool nets = hunter().get_frozen_net();
	if(std::exchange(frozen, nets) != nets)
		gallery->update_animals_state(frozen ? AnimalState::FROZEN : AnimalState::NORMAL);
	showFrost();
	steer(dt);
	gallery->advance(dt);
}

void HuntScene::showFrost()
{
	node("nodeFrost").setVisible(frozen);
	node<Label>("ttfFrozen").setText(frozen ? std::to_string(int(std::ceil(hunter().frozenFor()))) : "");
}

void HuntScene::steer(double dt)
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
		aim({std::clamp(sight.x + across * way, 0.0f, screen.width),
			 std::clamp(sight.y + up * way, 0.0f, screen.height)});
	if(!std::exchange(attackHeld, held("buttonB")) && attackHeld)
		shoot(sight);
	if(!std::exchange(netHeld, held("buttonX")) && netHeld && started)
		castNet();
}

void HuntScene::aim(Vec2 at)
{
	sight = at;
	node("sprSight").setPosition(at);
	node("sprSight").setVisible(true);
	bow->aim(at);
}

void HuntScene::shoot(Vec2 at)
{
	constexpr double COOL_DOWN = 0.1, SHOWN = 0.08, SLACK = 1e-6;
	const double now = the<GameClock>().timeSinceAppStart();
	if(getTimeLeft() <= 0 || now < nextShot - SLACK)
		return;
	nextShot = now + COOL_DOWN;
	sight = at;
	mark->setPosition(at);
	mark->stopActions();
	mark->run(sequence(::show(), wait(SHOWN), ::hide()));
	bow->loose(at);
	if(const HuntAnimalRow *killed = gallery->shoot(at)) {
		hunter().add_kill(killed->id, killed->point);
		updatePointsDisplay();
		showGain(at, killed->point);
	}
}

void HuntScene::showGain(Vec2 at, int points)
{
	constexpr float ABOVE = 50;
	constexpr double RISES = 0.5;
	const auto gain = getArtNum(DIGITS, points);
	gain->setAnchor({0.5f, 0});
	gain->passOpacityToChildren(true);
	gain->setPosition(at + Vec2{0, ABOVE});
	node("objLayer").add(gain, Depth::points);
	gain->run(sequence(parallel(moveBy(RISES, {0, ABOVE}), fadeOut(RISES)), removeSelf()));
}

void HuntScene::updatePointsDisplay()
{
	const int points = hunter().get_round_points(), full = std::max(1, thresholds.back());
	auto &bar = node("sprPointBar");
	bar.setSize({BAR.width * std::min(points, full) / full, BAR.height});
	bar.setVisible(points > 0);
	node<Label>("ttfPoints").setText(std::to_string(points));
	for(int i = 0; i < CHESTS; i++)
		node<Sprite>(CHEST[i].sprite)
			.setFrame(CHEST[i].frame + std::string(points >= thresholds[i] ? "kai.png" : ".png"));
}

void HuntScene::tellChest(int place) const
{
	the<SoundManager>().playButtonClickEffect();
	const RewardItems all(the<HuntCfg>().getRewardByPoint(thresholds[place], ground));
	const auto inside = std::make_shared<Node>();
	if(place < std::ssize(all))
		showGoodTips({all[place]}, *inside);
	showAlert(AlertOK{.title = text("hunt.point_reward_title", thresholds[place]), .nodeContent = inside});
}

void HuntScene::castNet() const
{
	if(getTimeLeft() > 0)
		hunter().buy_net();
	else
		showFailMsg(text("hunt.game_is_over"));
}
