#include "scene/actors/SceneObj.h"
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
#include <utility>

namespace {
std::shared_ptr<SkillEffect> addTouchEffect(Node &parent, int resId)
{
	const auto effect = SkillEffect::create(resId, {.startsHidden = true});
	parent.add(effect);
	return effect;
}
}

std::shared_ptr<SceneObj> SceneObj::create(int resId)
{
	constexpr bool IS_ON_LOOP_MAP = false;
	return std::make_shared<SceneObj>(resId, IS_ON_LOOP_MAP);
}

std::shared_ptr<SceneObj> SceneObj::createForLoopMap(int monId)
{
	constexpr bool IS_ON_LOOP_MAP = true;
	const MonsterRow *row = the<MonsterCfg>().get(monId);
	const auto obj = std::make_shared<SceneObj>(row ? row->res_id : monId, IS_ON_LOOP_MAP);
	if(!row) {
		ccwarn("SceneObj create with bad monId:%d", monId);
		return obj;
	}
	obj->attr.cloneBA(*row);
	if(row->beAtkRangeX > 0)
		obj->beAtkRect = {float(-row->beAtkRangeX / 2), 0, float(row->beAtkRangeX), float(row->beAtkRangeY)};
	return obj;
}

SceneObj::SceneObj(int resId, bool isOnLoopMap) : Obj(resId, ObjType::eSceneObj), isOnLoopMap(isOnLoopMap)
{
	attr.hp = 1;
}

std::shared_ptr<Node> SceneObj::makeShadow() const
{
	if(!isOnLoopMap || !mRes.showShadow)
		return nullptr;
	return std::make_shared<Sprite>("hs.png");
}

void SceneObj::initSceneConfig(double loopSpeed, const Touch &newTouch)
{
	constexpr int COMMON_EFFECT_ID = 108; // played for every touch
	mLoopSpeed = loopSpeed;
	touch = newTouch;
	if(touch.effect)
		touchEffects[0] = addTouchEffect(*this, touch.effect);
	touchEffects[1] = addTouchEffect(*this, COMMON_EFFECT_ID);
	touchEffects[1]->setGraphScale(0.5f + the<ShowRandom>().zeroToOne());
	if(loopSpeed > 0)
		turnLeft();
}

void SceneObj::step(double dt)
{
	if(!visible())
		return;
	if(mLoopSpeed > 0 && scene())
		moveWithLoopMap(dt);
	Obj::step(dt);
}

void SceneObj::moveWithLoopMap(double dt)
{
	setX(position().x - mLoopSpeed * dt);
	if(position().x < scene()->visibleRect.x) {
		if(!hasLeftScreen) // log this only once, although an object in the air stays in the scene until it has landed
			cclog("SceneObj remove, %d, state:%d", getInstID().value(), int(getState()));
		hasLeftScreen = true;
		removeSelf();
		return;
	}

	MainRole *runner = scene()->hero();
	if(runner && getState() == ObjState::eIDLE && calcBeAtkRect().intersects(runner->calcBeAtkRect()))
		onTouched(*runner);
}

void SceneObj::onTouched(Obj &runner)
{
	constexpr double BOUNCE_SECONDS = 0.1;
	floatFly({.riseSeconds = 0.5, .height = 200, .horizontalDistance = 100, .affectsDead = true});

	// For objects of a loop map, the attributes have meanings of their own.
	const bool hurtsRunner = attr.hit > 0;
	const double power = attr.total_attack, score = attr.forceLim, secondsWithoutPowerLoss = attr.total_defence;
	if(power > 0 && hurtsRunner)
		runner.beAtk({.attacker = *this, .damage = power});
	else if(power > 0)
		sendBattleEvent(EventType::eParkourPower, power);
	if(touch.bounceDist)
		runner.beatBack(*this, {float(-touch.bounceDist), 0}, BOUNCE_SECONDS);
	if(score >= 0)
		sendBattleEvent(EventType::eParkourScore, score);
	if(secondsWithoutPowerLoss > 0)
		sendBattleEvent(EventType::eParkourPowerOnHold, the<GameClock>().timeSinceAppStart() + secondsWithoutPowerLoss);

	for(auto &effect : touchEffects)
		if(effect)
			effect->start();
	if(battleShow())
		battleShow()->playSound("skill/" + std::to_string(touch.sound));
}

void SceneObj::sendBattleEvent(int event, double value)
{
	scene()->events({.type = EventType::Value(event), .obj = this, .value = value});
}
