#include "scene/FighterOrders.h"
#include "battle/fighter/Acts.h"
#include "battle/fighter/RemoteWalk.h"
#include "battle/show/BattleShow.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/Log.h"
#include "net/messages/pt_12.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/SceneKind.h"
#include "scene/SceneMessages.h"
#include "scene/actors/Monster.h"

namespace {
// The duration of a push. Messages only contain whole seconds, and most pushes are shorter, so they say 0.
double toPushSeconds(int wholeSeconds)
{
	constexpr double SHORT_PUSH = 0.2;
	return wholeSeconds > 0 ? wholeSeconds : SHORT_PUSH;
}

// A monster that walks or strikes on the server has already entered the fight there.
void endWaiting(Obj &obj)
{
	if(auto *monster = dynamic_cast<Monster *>(&obj))
		monster->entrance.stopWaiting();
}

// ---------------------------------------------------------------- walks and attacks

void walk(Obj &obj, const WalkVelocityChanged &way)
{
	endWaiting(obj);
	startRemoteWalk(obj, {float(way.x), float(way.y)}, {float(way.speed_x), float(way.speed_y)});
}

void stopWalk(Obj &obj, const WalkStopped &at)
{
	stopRemoteWalk(obj, {float(at.x), float(at.y)});
}

void walkTo(Obj &obj, const WalkOrdered &to)
{
	obj.walkTo({float(to.x), float(to.y)});
}

void jumpIn(Obj &obj, const MonsterJumpedIn &way)
{
	if(auto *monster = dynamic_cast<Monster *>(&obj))
		monster->jumpIn({{float(way.x), float(way.y)}, {float(way.jump_to_x), float(way.jump_to_y)}});
}

void strike(Obj &obj, const SkillMoveLaunched &skill)
{
	if(sceneKind(the<Game>().getSceneType()).crowded) {
		if(the<SacredWeaponCfg>().is_sacred_skill(skill.skill_id))
			return cclog("skip sacred_skill");
		if(the<SceneController>().areOtherPlayersHidden() && obj.getType() == ObjType::eRole)
			return; // the skills of hidden players aren't displayed
	}
	endWaiting(obj);
	startRemoteSkillAttack(obj, skill.dir, skill.skill_id, skill.skill_lv, skill.posture_index);
}

void changeTappedSkillLevel(const TappedSkillLevel &tapped)
{
	const Obj *obj = the<Scene>().findObj(tapped.player_id);
	if(obj && obj->skillMove)
		obj->skillMove->changeQTESkillLevel(tapped.level);
}

// ---------------------------------------------------------------- life and other attributes

void revive(Obj &obj, int64_t hp)
{
	obj.attr.hp = hp;
	obj.resetState();
	obj.interruptAndStand();
	the<Event>().Trigger(ON_REVIVE, obj);
}

// The server hit the hero at an outdated position and thinks he stopped. Tell it that he still walks.
void reportWalkAfterHit(Obj &hero)
{
	constexpr double DELAY_SECONDS = 0.2; // the hit may still reach the hero on this client, and stop him
	const auto *walk = hero.currentActAs<Walk>();
	if(!walk)
		return;
	hero.callLater(DELAY_SECONDS, [&hero, velocity = walk->velocity()] {
		const auto *currentWalk = hero.currentActAs<Walk>();
		const bool isSameWalk = currentWalk && currentWalk->velocity() == velocity;
		if(isSameWalk) // a new walk was already reported when it began
			currentWalk->reportVelocity(hero);
	});
}

void updateLife(const FighterLifeChanged &life)
{
	the<SceneController>().storeReportedHp(life.instance_id, life.hp);
	Obj *obj = the<Scene>().findObj(life.instance_id);
	const bool isDead = life.hp <= 0;
	if(!obj || (isDead && obj->isGhost()))
		return;

	if(obj->attr.hp <= 0 && !isDead)
		revive(*obj, life.hp);
	if(life.hp_lim > 0)
		obj->attr.hpLim = life.hp_lim;
	if(life.hp < obj->attr.hp && obj->getType() == ObjType::eMainRole)
		reportWalkAfterHit(*obj);

	const bool wasAlive = obj->attr.hp > 0;
	obj->setHp(life.hp);
	obj->updateHpDisplay();
	if(!isDead)
		return;
	if(wasAlive && obj->battleShow()) // on this client, the last hit wasn't deadly and played no death sound
		obj->battleShow()->playHurtSound(*obj);
	obj->forceDeath();
}

void updateAttribute(Obj &obj, const FighterAttributeChanged &value)
{
	if(value.ba_type == BattleAttribute::total_attack)
		obj.attr.total_attack = value.value;
	if(value.ba_type != BattleAttribute::force)
		return;
	obj.attr.force = value.value;
	if(value.value_lim > 0)
		obj.attr.forceLim = value.value_lim;
	if(obj.getType() == ObjType::eMainRole)
		obj.updateForceDisplay();
}

// ---------------------------------------------------------------- blows that move a fighter

void flyUp(Obj &obj, const FighterThrownUp &throwing)
{
	if(obj.attr.hp > 0)
		obj.clearState();
	turnToDirection(obj, throwing.dir);
	obj.setPosition(throwing.x, throwing.y);
	obj.floatFly({.riseSeconds = toPushSeconds(throwing.time),
				  .height = double(throwing.height),
				  .horizontalDistance = double(throwing.move)});
}

void push(Obj &obj, const FighterPushedBack &blow)
{
	// If the fighter is farther than this from the place where the server hit him, he is first moved there.
	constexpr float MAX_OFFSET = 200;
	const Vec2 hitPosition{float(blow.x), float(blow.y)}, distance{float(blow.distX), float(blow.distY)};
	const double seconds = toPushSeconds(blow.time);
	if(obj.position().distance(hitPosition) > MAX_OFFSET)
		obj.setPosition(hitPosition);

	auto *hurt = obj.currentActAs<Hurt>();
	const bool isHero = obj.getType() == ObjType::eMainRole;
	const bool isAlreadyPushed = hurt && hurt->push.destination;
	if(isAlreadyPushed && isHero)
		return; // the client itself decides where its hero is
	if(!isAlreadyPushed)
		obj.attachedData<ReportedPush>().deadline.ensureSecondsLeft(seconds);

	const Obj *foundAttacker = findObjByLowerBits(blow.src_obj_id);
	const Obj &attacker = foundAttacker ? *foundAttacker : obj; // only matters for the choice of the hurt animation
	if(!hurt || isHero)
		return obj.beatBack(attacker, distance, seconds);
	// The fighter still flinches from an earlier blow. Push him to where this blow takes him on the server.
	obj.beatBack(attacker, hitPosition + distance - obj.position(), seconds);
	hurt->hitPosition = hitPosition;
}
}

void subscribeToFighterMessages()
{
	onObjMessage(walk);
	onObjMessage(stopWalk);
	onObjMessage(walkTo);
	onObjMessage(jumpIn);
	onObjMessage(strike);
	the<GameSocket>().on<TappedSkillLevel>(changeTappedSkillLevel);

	the<GameSocket>().on<FighterLifeChanged>(updateLife);
	onObjMessage(updateAttribute);
	onObjMessage(flyUp);
	onObjMessage(push);
}
