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
#include "ui/NodeTools.h"
#include <cmath>
#include <utility>

namespace {
namespace Res { // ids of effects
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
constexpr double SLASH_INTERVAL = 0.1; // seconds between two slashes
constexpr int SLASHES_WITH_REWARDS = 50; // later slashes drop nothing
constexpr Size DESIGN_SIZE{960, 640}; // the effects fill a screen of this size

int drawInteger(int min, int max)
{
	return min + the<ShowRandom>().fromOneTo(max - min + 1) - 1;
}

std::string getGuideKey() // the guide is only shown once for each character
{
	return "FirstPowerSlash_" + std::to_string(the<RoleController>().getRoleID().value());
}

int getDropCount(int slash)
{
	if(slash <= 10)
		return 1;
	if(slash <= 20)
		return 2;
	return slash <= 35 ? 3 : 4;
}
}

PowerSlash::PowerSlash(Victim monster, double seconds, SlashReward dropValue,
					   std::function<void(const SlashReward &)> onEnded)
	: seconds(seconds), valuePerDrop(dropValue), endCallback(std::move(onEnded)), entryPosition(monster.at),
	  scale(the<GameMgr>().getScaleFactor())
{
	constexpr float VICTIM_Y = 50;
	const Vec2 centre{size().width / 2, size().height / 2};
	const float scaleX = size().width / DESIGN_SIZE.width, scaleY = size().height / DESIGN_SIZE.height;
	const float fullScreenScale = std::max(scaleX, scaleY);
	restPosition = {centre.x, VICTIM_Y * scale};

	const auto addFullScreenGraph = [&](int resource) {
		auto &graph = addNew<Graph>(resource);
		graph.setPosition(centre);
		graph.setScale(fullScreenScale);
		graph.loadAnimate();
		return &graph;
	};
	makeBackground();
	ink = &addNew<Node>();
	ink->setDepth(Depth::ink);
	redGraph = addFullScreenGraph(Res::red);
	redGraph->setDepth(Depth::background);
	redGraph->setVisible(false);

	victim = std::make_shared<Graph>(monster.resId);
	victim->runAnimation("hurtFloat");
	victim->setPosition(entryPosition);
	victim->setScale(scale);
	victim->setVisible(false);
	add(victim);
	victim->loadAnimate();

	addFullScreenGraph(Res::frame)->setScale(scaleX, scaleY); // stretched to the edges of the screen
	trail = &addNew<Drawing>();
	counter = &addNew<CounterShow>(Res::digits);
	counter->setPosition(300, 300);
	counter->setScale(1.4f * scale);

	addTouchListener({.began =
						  [this](const Touch &touch) {
							  onTouchMoved(touch.at);
							  return true;
						  },
					  .moved = [this](const Touch &touch) { onTouchMoved(touch.at); },
					  .ended = [this](const Touch &) { onTouchEnded(); }});

	const auto intro = SceneEffect::create(Res::intro, {.onEnded = [this] { startVictimEntry(); }});
	intro->setPosition(centre);
	intro->setScale(fullScreenScale);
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
	rays.run(forever(sequence(wait(0.05), call([&rays] { rays.setRotation(drawInteger(-179, 180)); }))));
}

// ---------------------------------------------------------------- the victim's entry

void PowerSlash::startVictimEntry()
{
	constexpr float ANIMATION_SPEED = 0.3f;
	victim->setBoneAnimationSpeedScale(ANIMATION_SPEED);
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
	const bool isAttackHeld = the<Input>().pressedButtons().contains("buttonB");
	const bool isNewPress = isAttackHeld && !wasAttackHeld;
	wasAttackHeld = isAttackHeld;

	switch(state) {
	case State::roleIn: return moveVictimIn(dt);
	case State::showGuide1:
		if(isNewPress)
			showGestureGuide();
		return;
	case State::showGuide2:
		if(isNewPress)
			beginSlashing();
		return;
	case State::action:
		if(isNewPress)
			pressedSinceCheck = true;
		return updateSlashing(dt);
	default: return;
	}
}

void PowerSlash::moveVictimIn(double dt)
{
	constexpr double ENTRY_SECONDS = 0.5;
	constexpr float NEAR = 10, FINAL_SCALE = 1.6f;
	const Vec2 step = (restPosition - entryPosition) * float(dt / ENTRY_SECONDS);
	victim->setPosition(victim->position() + step);

	const float wholeDistance = entryPosition.distance(restPosition);
	const float distance = victim->position().distance(restPosition);
	const float remainingShare = wholeDistance > 0 ? distance / wholeDistance : 0;
	const float growth = 1 - std::min(1.f, remainingShare * remainingShare);
	victim->setScale(scale * (1 + (FINAL_SCALE - 1) * growth));

	const bool isPastRestPosition = distance > previousDistance;
	if(distance < NEAR || isPastRestPosition)
		roleInEnd();
	previousDistance = distance;
}

void PowerSlash::roleInEnd()
{
	victim->setPosition(restPosition);
	if(!the<KeyValueStore>().getBool(getGuideKey(), true))
		return beginSlashing();

	state = State::showGuide1;
	guide =
		Layout::load("ui/guidePowerSlash", {{"menuItemNextGuideStep", [this](int, Node &) { showGestureGuide(); }}});
	if(guide->loadFailed())
		return showGestureGuide();
	scaleBlocksToScreen(*guide->root());
	add(guide->root(), Depth::rewards);
}

void PowerSlash::showGestureGuide()
{
	constexpr double FINGER_DELAY = 0.5; // seconds
	if(guide)
		guide->root()->setVisible(false);
	state = State::showGuide2;

	gestures = std::make_shared<Node>();
	add(gestures, Depth::rewards);
	auto &prompt = gestures->addNew<Graph>(Res::prompt);
	prompt.setPosition(size().width * 3 / 4, size().height * 3 / 4);
	prompt.setScale(1.6f * scale);
	prompt.loadAnimate();

	const auto finger = SceneEffect::create(Res::finger, {.removes = false, .movement = "stand3"});
	finger->setPosition(size().width * 3 / 4, size().height / 2);
	finger->setScale(1.4f * scale);
	finger->setVisible(false);
	finger->run(sequence(wait(FINGER_DELAY), show()));
	gestures->add(finger);

	the<KeyValueStore>().setBool(getGuideKey(), false);
}

void PowerSlash::beginSlashing()
{
	if(gestures)
		gestures->remove();
	state = State::action;
	nextCheck = clock + SLASH_INTERVAL;

	rewardColumn = Layout::load("ui/powerSlashReward");
	scaleBlocksToScreen(*rewardColumn->root());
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
	constexpr float MIN_SWIPE = 10;
	constexpr double MAX_PAUSE = 0.05; // seconds
	if(state == State::showGuide2)
		beginSlashing();
	if(state != State::action)
		return;
	if(!finger) {
		finger = position;
		return;
	}

	if(finger->distance(position) > MIN_SWIPE) {
		strokes.push_back({*finger, position, clock});
		finger = position;
		lastSwipe = clock;
		touchIsMoving = true;
	} else if(clock - lastSwipe > MAX_PAUSE)
		touchIsMoving = false;
}

void PowerSlash::onTouchEnded()
{
	finger.reset();
	touchIsMoving = false;
}

void PowerSlash::updateSlashing(double dt)
{
	constexpr float ROTATION_SPEED = 5; // degrees per second
	victim->setRotation(victim->rotation() + ROTATION_SPEED * dt);
	drawTrail();

	while(clock >= nextCheck) {
		const bool isSlashing = pressedSinceCheck || touchIsMoving;
		pressedSinceCheck = false;
		if(isSlashing)
			countSlash();
		nextCheck += SLASH_INTERVAL;
	}
}

void PowerSlash::drawTrail()
{
	constexpr Drawing::Ink LIGHT{{230, 230, 255}};
	constexpr float WIDTH = 10, DOT_RADIUS = 3;
	constexpr double FADE_SECONDS = 0.12;
	std::erase_if(strokes, [this](const Stroke &stroke) { return clock - stroke.since >= FADE_SECONDS; });
	trail->clear();
	for(auto &stroke : strokes) {
		const double elapsedShare = (clock - stroke.since) / FADE_SECONDS;
		trail->addLine(stroke.from, stroke.to, WIDTH * (1 - elapsedShare), LIGHT);
	}
	if(finger)
		trail->addDisc(*finger, DOT_RADIUS, LIGHT);
}

void PowerSlash::countSlash()
{
	slashCombo++;
	const Vec2 chest = victim->localToWorld(victim->getBoneLocation("chest"));
	showCut(worldToLocal(chest));
	const Vec2 victimOffset = shakeVictim();
	counter->inc();
	the<SoundManager>().playEffect("sound/qte/slash.wav");
	if(slashCombo <= SLASHES_WITH_REWARDS)
		dropRewards(worldToLocal(chest));
	else
		showLava(victimOffset);
}

void PowerSlash::showCut(Vec2 position)
{
	const float randomSize = the<ShowRandom>().zeroToOne(), rotation = drawInteger(-179, 180);
	const auto flash = SceneEffect::create(Res::flash);
	flash->setPosition(position);
	flash->setScale(randomSize + 2);
	flash->setRotation(rotation);
	add(flash);

	auto &inkMark = ink->addNew<Graph>(Res::ink);
	inkMark.setPosition(position);
	inkMark.setScale(randomSize + 1.5f);
	inkMark.setRotation(rotation);
	inkMark.loadAnimate();

	const auto drawSide = [] { return drawInteger(0, 1) ? 1 : -1; };
	const auto word = SceneEffect::create(Res::word);
	word->setPosition(position.x + drawSide() * drawInteger(100, 220), position.y + drawSide() * drawInteger(100, 150));
	word->setScale(the<ShowRandom>().zeroToOne() + 0.8f);
	word->setRotation(drawInteger(-44, 45));
	add(word, Depth::word);
}

Vec2 PowerSlash::shakeVictim()
{
	constexpr float MAX_OFFSET = 75;
	auto &random = the<ShowRandom>();
	const Vec2 offset{random.between(-MAX_OFFSET, MAX_OFFSET), random.between(-MAX_OFFSET, MAX_OFFSET)};
	victim->stopActions();
	victim->setPosition(restPosition);
	victim->run(sequence(moveBy(0.1, offset), moveTo(0.1, restPosition), moveBy(0.05, offset * 0.5f),
						 moveTo(0.1, restPosition)));
	return offset;
}

void PowerSlash::dropRewards(Vec2 start)
{
	for(int i = getDropCount(slashCombo); i > 0; i--) {
		const bool isCoin = drawInteger(1, 100) > 50;
		if(isCoin) {
			reward.coin += valuePerDrop.coin;
			reward.coinDrops++;
			addDrop("coin.png", valuePerDrop.coin, "labelCoin", start);
		} else {
			reward.experience += valuePerDrop.experience;
			reward.experienceDrops++;
			addDrop("experience.png", valuePerDrop.experience, "labelExperience", start);
		}
	}
}

void PowerSlash::addDrop(const char *icon, int value, const char *labelName, Vec2 start)
{
	auto &random = the<ShowRandom>();
	const Vec2 speed{random.between(-500, 300), random.between(1000, 1100)};
	const auto drop = std::make_shared<FallenReward>(icon, value, rewardColumn->node<Label>(labelName), speed);
	drop->setPosition(start);
	add(drop, Depth::rewards);
	drops.push_back(drop);
}

void PowerSlash::showLava(Vec2 victimOffset)
{
	constexpr double ERUPTION_SECONDS = 0.2, REMOVAL_DELAY = 3;
	constexpr Vec2 POSITION{550, 350};
	const auto lava = Particles::load("particles/LavaFlow.plist");
	if(!lava)
		return;
	lava->style.duration = ERUPTION_SECONDS;
	lava->setPosition(POSITION.x + 1.2f * victimOffset.x, POSITION.y + 1.2f * victimOffset.y);
	lava->run(sequence(wait(REMOVAL_DELAY), removeSelf()));
	add(lava, Depth::lava);
}

// ---------------------------------------------------------------- the end

void PowerSlash::endSlashing()
{
	constexpr double FADE_SECONDS = 0.3;
	state = State::end;
	stopTimer();
	onTouchEnded();
	trail->clear();
	victim->pauseAnimation();
	redGraph->setVisible(true);
	redGraph->runAnimation("stand");

	auto &darkness = addNew<Fill>(size(), Color::BLACK, 0);
	const auto onScreenDark = [this, &darkness] {
		counter->setVisible(false);
		ink->setVisible(false);
		victim->setVisible(false);
		background->setVisible(false);
		showExit();
		darkness.remove();
	};
	darkness.run(sequence(fadeTo(FADE_SECONDS, 255), call(onScreenDark)));
}

void PowerSlash::showExit()
{
	const auto onLoaded = [this](Graph &effect) {
		Armature *armature = effect.getArmature();
		const int career = the<RoleController>().get_career();
		if(!armature)
			return;
		if(career > 0)
			armature->showDisplay("juese", career - 1);
		armature->onFrameEvent = [this](const std::string &event) {
			if(event == "onCut")
				collectDrops();
		};
	};

	const auto exit =
		SceneEffect::create(Res::exit, {.onLoaded = onLoaded, .onEnded = [this] { endCallback(reward); }});
	exit->setPosition(size().width / 2, size().height / 2);
	exit->setScale(std::max(size().width / DESIGN_SIZE.width, size().height / DESIGN_SIZE.height));
	add(exit, Depth::word);
	the<SoundManager>().playEffect("sound/qte/exit.wav");
}

void PowerSlash::collectDrops()
{
	const auto droppedRewards = std::exchange(drops, {});
	for(auto &weakDrop : droppedRewards)
		if(const auto drop = weakDrop.lock())
			drop->runCollectAction();
}
