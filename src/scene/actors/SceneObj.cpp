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
constexpr Throw FLIES_OFF{.riseSeconds = 0.5, .height = 200, .horizontalDistance = 100, .affectsDead = true};
constexpr int BURST = 108; // id of the effect that is played for every touch
constexpr double PUSH_TIME = 0.1;

std::shared_ptr<SkillEffect> touchEffect(Node &on, int resId)
{
	const auto effect = SkillEffect::create(resId, {.startsHidden = true});
	on.add(effect);
	return effect;
}
}

std::shared_ptr<SceneObj> SceneObj::create(int resId)
{
	return std::make_shared<SceneObj>(resId, nullptr);
}

std::shared_ptr<SceneObj> SceneObj::createForLoopMap(int monId)
{
	static const MonsterRow NOTHING;
	const MonsterRow *row = the<MonsterCfg>().get(monId);
	if(!row)
		ccwarn("SceneObj create with bad monId:%d", monId);
	return std::make_shared<SceneObj>(row ? row->res_id : monId, row ? row : &NOTHING);
}

SceneObj::SceneObj(int resId, const MonsterRow *row) : Obj(resId, ObjType::eSceneObj), isOnLoopMap(row)
{
	attr.hp = 1;
	if(!row)
		return;
	attr.cloneBA(*row);
	attr.hp = 1;
	if(row->beAtkRangeX > 0)
		beAtkRect = {float(-row->beAtkRangeX / 2), 0, float(row->beAtkRangeX), float(row->beAtkRangeY)};
}

std::shared_ptr<Node> SceneObj::makeShadow() const
{
	return isOnLoopMap && mRes.showShadow ? std::make_shared<Sprite>("hs.png") : nullptr;
}

void SceneObj::initSceneConfig(double loopSpeed, const Touch &its)
{
	mLoopSpeed = loopSpeed;
	touch = its;
	if(touch.effect)
		touchEffects[0] = touchEffect(*this, touch.effect);
	touchEffects[1] = touchEffect(*this, BURST);
	touchEffects[1]->setGraphScale(0.5f + the<ShowRandom>().zeroToOne());
	if(loopSpeed > 0)
		turnLeft();
}

void SceneObj::step(double dt)
{
	if(!visible())
		return;
	if(mLoopSpeed > 0 && scene()) {
		setX(position().x - mLoopSpeed * dt);
		MainRole *runner = scene()->hero();
		if(position().x < scene()->visibleRect.x) {
			// Log this only once, although an object in the air stays in the scene until it has landed.
			if(!std::exchange(hasLeftScreen, true))
				cclog("SceneObj remove, %d, state:%d", getInstID().value(), int(getState()));
			removeSelf();
		} else if(runner && getState() == ObjState::eIDLE && calcBeAtkRect().intersects(runner->calcBeAtkRect()))
			onTouched(*runner);
	}
	Obj::step(dt);
}

void SceneObj::onTouched(Obj &runner)
{
	floatFly(FLIES_OFF);
	if(attr.total_attack > 0 && attr.hit > 0)
		runner.beAtk({.attacker = *this, .damage = attr.total_attack});
	else if(attr.total_attack > 0)
		sendBattleEvent(EventType::eParkourPower, attr.total_attack);
	if(touch.bounceDist)
		runner.beatBack(*this, {float(-touch.bounceDist), 0}, PUSH_TIME);
	if(attr.forceLim >= 0)
		sendBattleEvent(EventType::eParkourScore, attr.forceLim);
	if(attr.total_defence > 0)
		sendBattleEvent(EventType::eParkourPowerOnHold, the<GameClock>().timeSinceAppStart() + attr.total_defence);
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
