/*
 * Runs the props that drift towards the hero on a loop map. `create` reads the impact from the
 * monster row, and `initSceneConfig` adds the ground speed and the touch effects. On each step the
 * prop moves and is then tested against the hero. A touch throws it into the air, which ends its
 * idle state, so that it isn't touched again while it flies.
 */
#include "scene/actors/LoopProp.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Acts.h"
#include "battle/show/BattleShow.h"
#include "battle/show/SkillEffect.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/ResCfg.h"
#include "core/GameClock.h"
#include "core/Log.h"
#include "core/Random.h"
#include "engine/Sprite.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"

std::shared_ptr<LoopProp> LoopProp::create(int monId)
{
	const MonsterRow *row = the<MonsterCfg>().get(monId);
	// With an unknown id, the id itself serves as the resource id and the impact keeps its
	// defaults. A touch then still reports a score of 0.
	if(!row) {
		ccwarn("SceneObj create with bad monId:%d", monId);
		return std::make_shared<LoopProp>(monId);
	}

	const auto prop = std::make_shared<LoopProp>(row->res_id);
	prop->attr.cloneBA(*row);
	prop->impact = readImpact(*row);
	if(row->beAtkRangeX > 0)
		prop->beAtkRect = {float(-row->beAtkRangeX / 2), 0, float(row->beAtkRangeX), float(row->beAtkRangeY)};
	return prop;
}

// The monster table has no columns for the effects of a touch. Props use those of a fighter's attributes instead.
LoopProp::Impact LoopProp::readImpact(const BattleAttr &attributes)
{
	Impact impact;
	// `hit` decides what the attack value means: an attack of 50 is 50 damage if `hit` is
	// positive, otherwise a gift of 50 power.
	const bool isObstacle = attributes.hit > 0;
	if(isObstacle)
		impact.damage = attributes.total_attack;
	else
		impact.power = attributes.total_attack;
	impact.score = attributes.forceLim;
	impact.secondsWithoutPowerLoss = attributes.total_defence;
	return impact;
}

std::shared_ptr<Node> LoopProp::makeShadow() const
{
	if(!mRes.showShadow)
		return nullptr;
	return std::make_shared<Sprite>("hs.png");
}

void LoopProp::initSceneConfig(double speed, const Touch &newTouch)
{
	constexpr int COMMON_EFFECT_ID = 108; // played for every touch
	loopSpeed = speed;
	touch = newTouch;

	if(touch.effect)
		addTouchEffect(touch.effect);
	// Added even if the map names no effect of its own. Its scale varies from 0.5 to 1.5.
	SkillEffect &commonEffect = addTouchEffect(COMMON_EFFECT_ID);
	commonEffect.setGraphScale(0.5f + the<ShowRandom>().zeroToOne());

	if(loopSpeed > 0)
		turnLeft();
}

SkillEffect &LoopProp::addTouchEffect(int resId)
{
	const auto effect = SkillEffect::create(resId, {.startsHidden = true});
	add(effect);
	touchEffects.push_back(effect);
	return *effect;
}

// ---------------------------------------------------------------- moving

void LoopProp::step(double dt)
{
	// The test for a touch is part of the movement, so a prop with speed 0 can't be touched
	// either.
	if(visible() && loopSpeed > 0 && scene())
		moveWithGround(dt);
	SceneObj::step(dt);
}

void LoopProp::moveWithGround(double dt)
{
	// At speed 300 and a step of 0.02 seconds, the prop moves 6 to the left.
	setX(position().x - loopSpeed * dt);
	if(position().x < scene()->visibleRect.x) {
		if(!hasLeftScreen) // log this only once, although a prop in the air stays in the scene until it has landed
			cclog("SceneObj remove, %d, state:%d", getInstID().value(), int(getState()));
		hasLeftScreen = true;
		removeSelf();
		// A prop beyond the left edge must not touch the hero any more, even if it is still in the
		// scene.
		return;
	}

	MainRole *hero = scene()->hero();
	const bool isUntouched = getState() == ObjState::eIDLE;
	if(hero && isUntouched && calcBeAtkRect().intersects(hero->calcBeAtkRect()))
		onTouched(*hero);
}

// ---------------------------------------------------------------- being touched

void LoopProp::onTouched(Obj &hero)
{
	floatFly({.riseSeconds = 0.5, .height = 200, .horizontalDistance = 100, .affectsDead = true});
	applyImpact(hero);
	showTouch();
}

void LoopProp::applyImpact(Obj &hero)
{
	constexpr double BOUNCE_SECONDS = 0.1;
	const auto sendEvent = [this](EventType::Value type, double value) {
		scene()->events({.type = type, .obj = this, .value = value});
	};

	if(impact.damage > 0)
		hero.beAtk({.attacker = *this, .damage = impact.damage});
	if(impact.power > 0)
		sendEvent(EventType::eParkourPower, impact.power);
	if(touch.bounceDist)
		hero.beatBack(*this, {float(-touch.bounceDist), 0}, BOUNCE_SECONDS);
	// Unlike damage and power, a score of 0 is reported too.
	if(impact.score >= 0)
		sendEvent(EventType::eParkourScore, impact.score);
	if(impact.secondsWithoutPowerLoss > 0) {
		// The event carries the time at which the protection ends, not its length: 5 seconds
		// granted at 100 are sent as 105.
		const double holdEnd = the<GameClock>().timeSinceAppStart() + impact.secondsWithoutPowerLoss;
		sendEvent(EventType::eParkourPowerOnHold, holdEnd);
	}
}

void LoopProp::showTouch()
{
	// The effects have been attached and hidden since `initSceneConfig`; a touch only has to start
	// them.
	for(auto &effect : touchEffects)
		effect->start();
	if(battleShow())
		battleShow()->playSound("skill/" + std::to_string(touch.sound));
}
