#include "scene/SceneOrders.h"
#include "battle/fighter/Acts.h"
#include "battle/fighter/RemoteWalk.h"
#include "battle/show/BattleShow.h"
#include "battle/show/SceneEffect.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/Log.h"
#include "core/Scheduler.h"
#include "features/dungeon/DungeonController.h"
#include "features/mount/MountController.h"
#include "net/GameSocket.h"
#include "net/messages/pt_16.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/LookChanges.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "scene/SceneKind.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Role.h"

namespace {
// If a fighter is farther than this from the place where the server hit him, he is first moved there.
constexpr float JUMPS_THERE = 200;
// Seconds that a push takes if its message says 0. Messages only contain whole seconds, and most pushes are shorter.
constexpr double SHORT_PUSH = 0.2;
constexpr double LOOKS_AGAIN = 0.3; // seconds between checks whether a dead body has gone

bool isHere(ObjId scene)
{
	return scene.value() == the<Game>().getSceneID();
}

// For messages that only contain the low half of an id.
Obj *findByLow(int low)
{
	for(Obj *obj : the<Scene>().getObjs())
		if(obj->getInstID().lower32Bits() == low)
			return obj;
	return nullptr;
}

double secondsOf(int told)
{
	return told > 0 ? told : SHORT_PUSH;
}

// A monster that walks or strikes on the server has already entered the fight there.
void endWaiting(Obj &obj)
{
	if(auto *monster = dynamic_cast<Monster *>(&obj))
		monster->entrance.waits = false;
}

// ---------------------------------------------------------------- movements, attacks and attributes

void walk(Obj &obj, const SCMD12001 &way)
{
	endWaiting(obj);
	startRemoteWalk(obj, {float(way.x), float(way.y)}, {float(way.speed_x), float(way.speed_y)});
}

void strike(Obj &obj, const SCMD12009 &skill)
{
	const bool crowded = sceneKind(the<Game>().getSceneType()).crowded;
	if(crowded && the<SacredWeaponCfg>().is_sacred_skill(skill.skill_id))
		return cclog("skip sacred_skill");
	if(crowded && the<SceneController>().areOtherPlayersHidden() && obj.getType() == ObjType::eRole)
		return; // the skills of hidden players aren't displayed
	endWaiting(obj);
	startRemoteSkillAttack(obj, skill.dir, skill.skill_id, skill.skill_lv, skill.posture_index);
}

// The server hit the hero at an outdated position and thinks he stopped. Tell it that he still walks.
void tellIfWalksOn(Obj &hero)
{
	constexpr double SEES_IT = 0.2; // seconds to wait: the hit may still reach the hero on this client, and stop him
	if(const auto *walk = hero.currentActAs<Walk>())
		hero.callLater(SEES_IT, [&hero, walk] {
			if(const auto *now = hero.currentActAs<Walk>(); now && now == walk)
				now->reportVelocity(hero);
		});
}

void updateLife(const SCMD12012 &life)
{
	the<SceneController>().storeReportedHp(life.instance_id, life.hp);
	Obj *obj = the<Scene>().findObj(life.instance_id);
	if(!obj || (life.hp <= 0 && obj->mTpltID == GHOST_MON_ID)) // a ghost is the dead player himself and can't die again
		return;
	if(obj->attr.hp <= 0 && life.hp > 0) {
		obj->attr.hp = life.hp;
		obj->resetState();
		obj->interruptAndStand();
		the<Event>().Trigger(ON_REVIVE, *obj);
	}
	if(life.hp_lim > 0)
		obj->attr.hpLim = life.hp_lim;
	if(life.hp < obj->attr.hp && obj->getType() == ObjType::eMainRole)
		tellIfWalksOn(*obj);
	const bool dies = obj->attr.hp > 0 && life.hp <= 0;
	obj->setHp(life.hp);
	obj->updateHpDisplay();
	if(dies && obj->battleShow()) // on this client, the last hit wasn't deadly and played no death sound
		obj->battleShow()->playHurtSound(*obj);
	if(life.hp <= 0)
		obj->forceDeath();
}

void flyUp(Obj &obj, const SCMD12017 &how)
{
	if(obj.attr.hp > 0)
		obj.clearState();
	turnToDirection(obj, how.dir);
	obj.setPosition(how.x, how.y);
	obj.floatFly(
		{.riseSeconds = secondsOf(how.time), .height = double(how.height), .horizontalDistance = double(how.move)});
}

void push(Obj &obj, const SCMD12018 &how)
{
	const Vec2 at{float(how.x), float(how.y)}, way{float(how.distX), float(how.distY)};
	if(obj.position().distance(at) > JUMPS_THERE)
		obj.setPosition(at);
	const Obj *by = findByLow(how.src_obj_id); // the attacker only matters for the choice of the hurt animation
	auto *hurt = obj.currentActAs<Hurt>();
	const bool hero = obj.getType() == ObjType::eMainRole, seen = hurt && hurt->push.destination;
	if(!seen)
		obj.attachedData<ReportedPush>().deadline.ensureSecondsLeft(secondsOf(how.time));
	else if(hero) // the client itself decides where its hero is
		return;
	if(!hurt || hero)
		return obj.beatBack(by ? *by : obj, way, secondsOf(how.time));
	obj.beatBack(by ? *by : obj, at + way - obj.position(), secondsOf(how.time));
	hurt->hitPosition = at;
}

void jumpIn(Obj &obj, const SCMD12019 &way)
{
	if(auto *monster = dynamic_cast<Monster *>(&obj))
		monster->jumpIn({{float(way.x), float(way.y)}, {float(way.jump_to_x), float(way.jump_to_y)}});
}

void updateAttribute(Obj &obj, const SCMD12023 &value)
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

void pickUp(Obj &obj, const SCMD12025 &who)
{
	auto *item = dynamic_cast<DropItem *>(&obj);
	if(!item || item->getCollected())
		return;
	item->onTaken();
	auto &mode = the<SceneFeatures>().getCurrentFeature();
	const ObjId leader = mode.getTeamLeader();
	auto *role = dynamic_cast<Role *>(the<Scene>().findObj(who.player_id ? who.player_id : leader));
	if(!role)
		return;
	const auto arrived = [reward = item->getRewardItem(), role] {
		role->showCollectTips(reward);
		// Items that aren't kept only affect the player who took them.
		if(isPermanentReward(reward.type) || role == the<Scene>().hero())
			the<DungeonController>().collectItem(reward);
	};
	if(BattleShow *show = role->battleShow())
		show->showFlyingReward(*item, *role, leader ? whileAlive(*role, arrived) : std::function<void()>());
}

// ---------------------------------------------------------------- new objects

void add(const SCMD12006 &who)
{
	if(const auto monster = the<SceneController>().createMon(who.mon, who.area, who.mon_init_config))
		the<Scene>().objJoinScene(monster);
}

void summon(const SCMD12015 &who)
{
	if(Node *effects = the<Game>().layer(LayerOrder::eEffectLayer)) {
		const auto effect = SceneEffect::create(AddMonEffectId);
		effect->setPosition(who.mon_info.x, who.mon_info.y);
		effects->add(effect);
	}
	const auto monster = the<SceneController>().createMon(who.mon_info, who.area);
	if(!monster)
		return;
	if(const Obj *by = findByLow(who.originator_id))
		monster->followOrient(*by);
	the<Scene>().objJoinScene(monster);
}

// The monster returns once its dead body has left the scene.
void revive(const SCMD12027 &who)
{
	the<Scheduler>().delayCall(the<SceneEntry>().whileInScene([who] {
		if(the<Scene>().findObj(who.mon.instance_id))
			return revive(who);
		const auto monster = the<SceneController>().createMon(who.mon, who.area, who.mon_init_config);
		if(!monster)
			return;
		cancelRemoteWalk(*monster); // the monster may be the same object as before its death
		monster->resetState();
		the<Scene>().objJoinScene(monster);
		monster->revive();
	}),
							   LOOKS_AGAIN);
}

void drop(const SCMD12024 &what)
{
	const auto item = DropItem::create({what.reward_item});
	item->setInstID(what.instance_id);
	item->setPosition(what.x, what.y);
	the<Scene>().objJoinScene(item);
}

struct Riders : LookChanges {};

void changeMount(const SCMD16007 &rider)
{
	the<MountController>().query_info();
	the<Riders>().applyAtOnce(rider.player_id, rider.mount_id);
}

// ---------------------------------------------------------------- message handlers

// Registers a handler for messages about an object in the scene.
template <class M> void onObj(void (*what)(Obj &, const M &))
{
	the<GameSocket>().on<M>([what](const M &message) {
		if constexpr(requires { message.scene_id; })
			if(!isHere(message.scene_id))
				return;
		if(Obj *obj = the<Scene>().findObj(message.instance_id))
			what(*obj, message);
	});
}

template <class M> void onHere(void (*what)(const M &))
{
	the<GameSocket>().on<M>([what](const M &message) {
		if(isHere(message.scene_id))
			what(message);
	});
}
}

void subscribeToSceneMessages()
{
	onObj<SCMD12001>(walk);
	onObj<SCMD12008>([](Obj &obj, const SCMD12008 &at) { stopRemoteWalk(obj, {float(at.x), float(at.y)}); });
	onObj<SCMD12007>([](Obj &obj, const SCMD12007 &to) { obj.walkTo({float(to.x), float(to.y)}); });
	onObj<SCMD12009>(strike);
	onObj<SCMD12017>(flyUp);
	onObj<SCMD12018>(push);
	onObj<SCMD12019>(jumpIn);
	onObj<SCMD12023>(updateAttribute);
	onObj<SCMD12025>(pickUp);
	onHere(add);
	onHere(summon);
	onHere(revive);
	onHere(drop);
	auto &socket = the<GameSocket>();
	socket.on<SCMD12012>(updateLife);
	the<Riders>().start(&DATA_SCENE_USER::mount_id, [](Role &who, int mount) {
		if(the<Game>().isTown()) // if the player was called into a fight meanwhile, his mount stays behind
			the<SceneController>().load_mount(who, mount);
	});
	socket.on<SCMD16007>(changeMount);
	socket.on<SCMD12016>([](const SCMD12016 &area) {
		if(isHere(area.scene_id))
			the<BattleCourse>().onAreaClearedByServer();
	});
	socket.on<SCMD12020>([](const SCMD12020 &tapped) {
		const Obj *obj = the<Scene>().findObj(tapped.player_id);
		if(obj && obj->skillMove)
			obj->skillMove->changeQTESkillLevel(tapped.level);
	});
	const auto allThere = [] { the<Event>().Trigger(ON_ALL_ROLES_ENTER_SCENE); };
	socket.on<SCMD12021>([allThere](const SCMD12021 &state) {
		if(state.flag == 1)
			allThere();
	});
	socket.on<SCMD12022>(allThere);
}
