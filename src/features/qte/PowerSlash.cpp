#include "features/qte/PowerSlash.h"
#include "app/GameMgr.h"
#include "battle/show/BattleNumFast.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Armature.h"
#include "engine/Input.h"
#include "engine/KeyValueStore.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "engine/Particles.h"
#include "engine/Shapes.h"
#include "engine/Touch.h"
#include "features/qte/FallenReward.h"
#include "features/role/RoleController.h"
#include "ui/Icons.h"
#include <cmath>
#include <utility>

namespace {
namespace Res {
enum : int {
	digits = 101,
	intro = 151,
	flash = 152,
	ink = 153,
	word = 154,
	exit = 155,
	red = 156,
	frame = 157,
	finger = 200,
	prompt = 201
};
}
namespace Depth {
enum : int { background = -2, ink = -1, word = 1, lava = 10, rewards = 99 };
}
constexpr double CHECK = 0.1, TRAIL_LASTS = 0.12, FLIGHT = 0.5, RESTS = 0.05; // seconds
// THICK is the width of the trail. SWIPE is the shortest distance that counts as a swipe.
constexpr float THICK = 10, SWIPE = 10;
constexpr int GENEROUS = 50; // number of slashes that drop rewards; later slashes don't

int whole(int from, int to)
{
	return from + the<ShowRandom>().fromOneTo(to - from + 1) - 1;
}

std::string guideKey() // the guide is only shown once for each character
{
	return "FirstPowerSlash_" + std::to_string(the<RoleController>().getRoleID().value());
}

int getDropCount(int slash)
{
	constexpr int UP_TO[] = {10, 20, 35, GENEROUS};
	return std::ranges::lower_bound(UP_TO, slash) - UP_TO + 1;
}
}

PowerSlash::PowerSlash(Victim who, double seconds, SlashReward dropValue,
					   std::function<void(const SlashReward &)> onEnded)
	: seconds(seconds), valuePerDrop(dropValue), endCallback(std::move(onEnded)), entryPosition(who.at),
	  scale(the<GameMgr>().getScaleFactor())
{
	constexpr float FOOT = 50, WIDE = 960, HIGH = 640;
	constexpr Vec2 COUNTER{300, 300};
	const Vec2 middle{size().width / 2, size().height / 2};
	const float cover = std::max(size().width / WIDE, size().height / HIGH);
	restPosition = {middle.x, FOOT * scale};
	const auto over = [&](int res) {
		auto &graph = addNew<Graph>(res);
		graph.setPosition(middle);
		graph.setScale(cover);
		graph.loadAnimate();
		return &graph;
	};
	makeBackground();
	ink = &addNew<Node>();
	ink->setDepth(Depth::ink);
	redGraph = over(Res::red);
	redGraph->setDepth(Depth::background);
	redGraph->setVisible(false);
	victim = std::make_shared<Graph>(who.resId);
	victim->runAnimation("hurtFloat");
	victim->setPosition(entryPosition);
	victim->setScale(scale);
	victim->setVisible(false);
	add(victim);
	victim->loadAnimate();
	over(Res::frame)->setScale(size().width / WIDE, size().height / HIGH); // stretched to the edges of the screen
	trail = &addNew<Drawing>();
	counter = &addNew<CounterShow>(Res::digits);
	counter->setPosition(COUNTER);
	counter->setScale(1.4f);
	addTouchListener({.began =
						  [this](const Touch &touch) {
							  onTouchMoved(touch.at);
							  return true;
						  },
					  .moved = [this](const Touch &touch) { onTouchMoved(touch.at); },
					  .ended = [this](const Touch &) { onTouchEnded(); }});
	const auto intro = SceneEffect::create(Res::intro, {.onEnded = [this] { startVictimEntry(); }});
	intro->setPosition(middle);
	intro->setScale(cover);
	add(intro);
	the<SoundManager>().playEffect("sound/qte/entry.wav");
}

// Rays that flicker in random directions.
void PowerSlash::makeBackground()
{
	background = &addNew<Node>();
	background->setDepth(Depth::background);
	background->setVisible(false);
	auto &rays = background->addNew<Sprite>("images/powerSlash/bg.jpg");
	rays.setPosition(size().width / 2, size().height / 2);
	rays.setScale(std::hypot(size().width, size().height) / rays.size().height);
	rays.run(forever(sequence(wait(0.05), call([&rays] { rays.setRotation(whole(-179, 180)); }))));
}

// ---------------------------------------------------------------- the victim's entry

void PowerSlash::startVictimEntry()
{
	constexpr float SLOW = 0.3f;
	victim->setBoneAnimationSpeedScale(SLOW);
	victim->turnLeft();
	victim->setVisible(true);
	background->setVisible(true);
	state = State::roleIn;
	previousDistance = entryPosition.distance(restPosition);
	everyFrame([this](double dt) { updateCurrentPhase(dt); });
}

void PowerSlash::updateCurrentPhase(double dt)
{
	clock += dt;
	const bool pressed = the<Input>().pressedButtons().contains("buttonB"), before = std::exchange(padHeld, pressed);
	const bool key = pressed && !before;
	switch(state) {
	case State::roleIn: return moveVictimIn(dt);
	case State::showGuide1: return key ? showGestureGuide() : void();
	case State::showGuide2: return key ? beginSlashing() : void();
	case State::action: pressedSinceCheck |= key; return updateSlashing(dt);
	default: return;
	}
}

void PowerSlash::moveVictimIn(double dt)
{
	constexpr float NEAR = 10, GROWN = 1.6f;
	const float whole = entryPosition.distance(restPosition);
	const Vec2 at = victim->position(), step = (restPosition - entryPosition) * float(dt / FLIGHT);
	victim->setPosition(at + step);
	const float left = victim->position().distance(restPosition), share = whole > 0 ? left / whole : 0;
	const float size = scale * (1 + (GROWN - 1) * (1 - std::min(1.f, share * share)));
	victim->setScale(size);
	if(left < NEAR || left > previousDistance)
		roleInEnd();
	previousDistance = left;
}

void PowerSlash::roleInEnd()
{
	victim->setPosition(restPosition);
	if(!the<KeyValueStore>().getBool(guideKey(), true))
		return beginSlashing();
	state = State::showGuide1;
	guide =
		Layout::load("ui/guidePowerSlash", {{"menuItemNextGuideStep", [this](int, Node &) { showGestureGuide(); }}});
	if(guide->loadFailed())
		return showGestureGuide();
	add(guide->root(), Depth::rewards);
}

void PowerSlash::showGestureGuide()
{
	constexpr double SEEN_AFTER = 0.5;
	constexpr float LARGE = 1.6f, HAND = 1.4f;
	if(guide)
		guide->root()->setVisible(false);
	state = State::showGuide2;
	gestures = std::make_shared<Node>();
	add(gestures, Depth::rewards);
	auto &prompt = gestures->addNew<Graph>(Res::prompt);
	prompt.setPosition(size().width * 3 / 4, size().height * 3 / 4);
	prompt.setScale(LARGE);
	prompt.loadAnimate();
	const auto finger = SceneEffect::create(Res::finger, {.removes = false, .movement = "stand3"});
	finger->setPosition(size().width * 3 / 4, size().height / 2);
	finger->setScale(HAND);
	finger->setVisible(false);
	finger->run(sequence(wait(SEEN_AFTER), show()));
	gestures->add(finger);
	the<KeyValueStore>().setBool(guideKey(), false);
}

void PowerSlash::beginSlashing()
{
	if(gestures)
		gestures->remove();
	state = State::action;
	nextCheck = clock + CHECK;
	rewardColumn = Layout::load("ui/powerSlashReward");
	add(rewardColumn->root(), Depth::rewards);
	addCurrencyEffect(rewardColumn->node("nodeCoin"), RewardType::eCoin);
	addCurrencyEffect(rewardColumn->node("nodeExperience"), RewardType::eExperience);
	background->addNew<Fill>(size(), Color::WHITE, 0).run(fadeTo(seconds, 255));
	startTimer(seconds, [this] { endSlashing(); });
}

// ---------------------------------------------------------------- slashing

// Only a finger that moves fast enough cuts the victim. The result doesn't depend on how often touches are reported.
void PowerSlash::onTouchMoved(Vec2 position)
{
	if(state == State::showGuide2)
		beginSlashing();
	if(state != State::action)
		return;
	if(!finger) {
		finger = position;
		return;
	}
	if(finger->distance(position) > SWIPE) {
		strokes.push_back({*finger, position, clock});
		finger = position;
		lastSwipe = clock;
		touchIsMoving = true;
	} else if(clock - lastSwipe > RESTS)
		touchIsMoving = false;
}

void PowerSlash::onTouchEnded()
{
	finger.reset();
	touchIsMoving = false;
}

void PowerSlash::updateSlashing(double dt)
{
	constexpr float TURNS = 5; // degrees per second
	victim->setRotation(victim->rotation() + TURNS * dt);
	drawTrail();
	for(; clock >= nextCheck; nextCheck += CHECK)
		if(std::exchange(pressedSinceCheck, false) || touchIsMoving)
			countSlash();
}

void PowerSlash::drawTrail()
{
	constexpr Drawing::Ink LIGHT{{230, 230, 255}};
	constexpr float DOT = 3;
	std::erase_if(strokes, [this](const Stroke &it) { return clock - it.since >= TRAIL_LASTS; });
	trail->clear();
	for(auto &it : strokes)
		trail->addLine(it.from, it.to, THICK * (1 - (clock - it.since) / TRAIL_LASTS), LIGHT);
	if(finger)
		trail->addDisc(*finger, DOT, LIGHT);
}

void PowerSlash::countSlash()
{
	slashCombo++;
	const Vec2 chest = victim->localToWorld(victim->getBoneLocation("chest"));
	showCut(worldToLocal(chest));
	const Vec2 shaken = shakeVictim();
	counter->inc();
	the<SoundManager>().playEffect("sound/qte/slash.wav");
	slashCombo <= GENEROUS ? dropRewards(worldToLocal(chest)) : showLava(shaken);
}

void PowerSlash::showCut(Vec2 position)
{
	const float size = the<ShowRandom>().zeroToOne(), turn = whole(-179, 180);
	const auto flash = SceneEffect::create(Res::flash);
	flash->setPosition(position);
	flash->setScale(size + 2);
	flash->setRotation(turn);
	add(flash);
	auto &mark = ink->addNew<Graph>(Res::ink);
	mark.setPosition(position);
	mark.setScale(size + 1.5f);
	mark.setRotation(turn);
	mark.loadAnimate();
	const auto side = [] { return whole(0, 1) ? 1 : -1; };
	const auto word = SceneEffect::create(Res::word);
	word->setPosition(position.x + side() * whole(100, 220), position.y + side() * whole(100, 150));
	word->setScale(the<ShowRandom>().zeroToOne() + 0.8f);
	word->setRotation(whole(-44, 45));
	add(word, Depth::word);
}

Vec2 PowerSlash::shakeVictim()
{
	constexpr float FAR = 75;
	auto &chance = the<ShowRandom>();
	const Vec2 by{chance.between(-FAR, FAR), chance.between(-FAR, FAR)};
	victim->stopActions();
	victim->setPosition(restPosition);
	victim->run(
		sequence(moveBy(0.1, by), moveTo(0.1, restPosition), moveBy(0.05, by * 0.5f), moveTo(0.1, restPosition)));
	return by;
}

void PowerSlash::dropRewards(Vec2 start)
{
	auto &chance = the<ShowRandom>();
	for(int i = getDropCount(slashCombo); i > 0; i--) {
		const bool coin = whole(1, 100) > 50;
		(coin ? reward.coin : reward.experience) += coin ? valuePerDrop.coin : valuePerDrop.experience;
		(coin ? reward.coinDrops : reward.experienceDrops)++;
		const auto drop = std::make_shared<FallenReward>(
			coin ? "coin.png" : "experience.png", coin ? valuePerDrop.coin : valuePerDrop.experience,
			rewardColumn->node<Label>(coin ? "labelCoin" : "labelExperience"),
			Vec2{chance.between(-500, 300), chance.between(1000, 1100)});
		drop->setPosition(start);
		add(drop, Depth::rewards);
		drops.push_back(drop);
	}
}

void PowerSlash::showLava(Vec2 victimOffset)
{
	constexpr double SPOUTS = 0.2, GONE = 3; // seconds
	constexpr Vec2 FROM{550, 350};
	const auto lava = Particles::load("particles/LavaFlow.plist");
	if(!lava)
		return;
	lava->style.duration = SPOUTS;
	lava->setPosition(FROM.x + 1.2f * victimOffset.x, FROM.y + 1.2f * victimOffset.y);
	lava->run(sequence(wait(GONE), removeSelf()));
	add(lava, Depth::lava);
}

// ---------------------------------------------------------------- the end

void PowerSlash::endSlashing()
{
	constexpr double DARKENS = 0.3;
	state = State::end;
	stopTimer();
	onTouchEnded();
	trail->clear();
	victim->pauseAnimation();
	redGraph->setVisible(true);
	redGraph->runAnimation("stand");
	auto &dark = addNew<Fill>(size(), Color::BLACK, 0);
	dark.run(sequence(fadeTo(DARKENS, 255), call([this, &dark] {
						  for(Node *it : std::initializer_list<Node *>{counter, ink, victim.get(), background})
							  it->setVisible(false);
						  showExit();
						  dark.remove();
					  })));
}

void PowerSlash::showExit()
{
	const auto exit = SceneEffect::create(Res::exit, {.onLoaded =
														  [this](Graph &effect) {
															  Armature *figure = effect.getArmature();
															  const int career = the<RoleController>().get_career();
															  if(!figure)
																  return;
															  if(career > 0)
																  figure->showDisplay("juese", career - 1);
															  figure->onFrameEvent = [this](const std::string &event) {
																  if(event == "onCut")
																	  collectDrops();
															  };
														  },
													  .onEnded = [this] { endCallback(reward); }});
	exit->setPosition(size().width / 2, size().height / 2);
	exit->setScale(std::max(size().width / 960, size().height / 640));
	add(exit, Depth::word);
	the<SoundManager>().playEffect("sound/qte/exit.wav");
}

void PowerSlash::collectDrops()
{
	for(auto &it : std::exchange(drops, {}))
		if(const auto drop = it.lock())
			drop->runCollectAction();
}
