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
bool isHere(ObjId scene)
{
	return scene.value() == the<Game>().getSceneID();
}

// For messages that only contain the low half of an id.
Obj *findByLowerBits(int lower32Bits)
{
	for(Obj *obj : the<Scene>().getObjs())
		if(obj->getInstID().lower32Bits() == lower32Bits)
			return obj;
	return nullptr;
}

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

// ---------------------------------------------------------------- movements, attacks and attributes

void walk(Obj &obj, const WalkVelocityChanged &way)
{
	endWaiting(obj);
	startRemoteWalk(obj, {float(way.x), float(way.y)}, {float(way.speed_x), float(way.speed_y)});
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

// The server hit the hero at an outdated position and thinks he stopped. Tell it that he still walks.
void tellIfWalksOn(Obj &hero)
{
	constexpr double DELAY_SECONDS = 0.2; // the hit may still reach the hero on this client, and stop him
	const auto *walk = hero.currentActAs<Walk>();
	if(!walk)
		return;
	hero.callLater(DELAY_SECONDS, [&hero, walk] {
		const auto *currentWalk = hero.currentActAs<Walk>();
		if(currentWalk && currentWalk == walk)
			currentWalk->reportVelocity(hero);
	});
}

void updateLife(const FighterLifeChanged &life)
{
	the<SceneController>().storeReportedHp(life.instance_id, life.hp);
	Obj *obj = the<Scene>().findObj(life.instance_id);
	if(!obj || (life.hp <= 0 && obj->isGhost()))
		return;

	const bool isRevived = obj->attr.hp <= 0 && life.hp > 0;
	if(isRevived) {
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

	const Obj *foundAttacker = findByLowerBits(blow.src_obj_id);
	const Obj &attacker = foundAttacker ? *foundAttacker : obj; // only matters for the choice of the hurt animation
	if(!hurt || isHero)
		return obj.beatBack(attacker, distance, seconds);
	obj.beatBack(attacker, hitPosition + distance - obj.position(), seconds);
	hurt->hitPosition = hitPosition;
}

void jumpIn(Obj &obj, const MonsterJumpedIn &way)
{
	if(auto *monster = dynamic_cast<Monster *>(&obj))
		monster->jumpIn({{float(way.x), float(way.y)}, {float(way.jump_to_x), float(way.jump_to_y)}});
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

void pickUp(Obj &obj, const ItemPickedUp &taker)
{
	auto *item = dynamic_cast<DropItem *>(&obj);
	if(!item || item->getCollected())
		return;
	item->onTaken();

	const ObjId teamLeader = the<SceneFeatures>().getCurrentFeature().getTeamLeader();
	const ObjId receiver = taker.player_id ? taker.player_id : teamLeader;
	auto *role = dynamic_cast<Role *>(the<Scene>().findObj(receiver));
	if(!role)
		return;

	const auto onArrived = [reward = item->getRewardItem(), role] {
		role->showCollectTips(reward);
		// Items that aren't kept only affect the player who took them.
		if(isPermanentReward(reward.type) || role == the<Scene>().hero())
			the<DungeonController>().collectItem(reward);
	};
	if(BattleShow *show = role->battleShow())
		show->showFlyingReward(*item, *role, teamLeader ? whileAlive(*role, onArrived) : std::function<void()>());
}

// ---------------------------------------------------------------- new objects

void add(const MonsterAddedToScene &added)
{
	if(const auto monster = the<SceneController>().createMon(added.mon, added.area, added.mon_init_config))
		the<Scene>().objJoinScene(monster);
}

void summon(const MonsterSummoned &summoned)
{
	if(Node *effects = the<Game>().layer(LayerOrder::eEffectLayer)) {
		const auto effect = SceneEffect::create(AddMonEffectId);
		effect->setPosition(summoned.mon_info.x, summoned.mon_info.y);
		effects->add(effect);
	}
	const auto monster = the<SceneController>().createMon(summoned.mon_info, summoned.area);
	if(!monster)
		return;
	if(const Obj *summoner = findByLowerBits(summoned.originator_id))
		monster->followOrient(*summoner);
	the<Scene>().objJoinScene(monster);
}

// The monster returns once its dead body has left the scene.
void revive(const MonsterRevived &revived)
{
	constexpr double CHECK_INTERVAL_SECONDS = 0.3;
	const auto reviveIfBodyIsGone = [revived] {
		if(the<Scene>().findObj(revived.mon.instance_id))
			return revive(revived);
		const auto monster = the<SceneController>().createMon(revived.mon, revived.area, revived.mon_init_config);
		if(!monster)
			return;
		cancelRemoteWalk(*monster); // the monster may be the same object as before its death
		monster->resetState();
		the<Scene>().objJoinScene(monster);
		monster->revive();
	};
	the<Scheduler>().delayCall(the<SceneEntry>().whileInScene(reviveIfBodyIsGone), CHECK_INTERVAL_SECONDS);
}

void drop(const ItemDropped &dropped)
{
	const auto item = DropItem::create({dropped.reward_item});
	item->setInstID(dropped.instance_id);
	item->setPosition(dropped.x, dropped.y);
	the<Scene>().objJoinScene(item);
}

struct Riders : LookChanges {};

void changeMount(const PlayerMountChanged &rider)
{
	the<MountController>().query_info();
	the<Riders>().applyAtOnce(rider.player_id, rider.mount_id);
}

// ---------------------------------------------------------------- message handlers

// Registers a handler for messages about an object in the scene.
template <class M> void onObj(void (*handler)(Obj &, const M &))
{
	the<GameSocket>().on<M>([handler](const M &message) {
		if constexpr(requires { message.scene_id; })
			if(!isHere(message.scene_id))
				return;
		if(Obj *obj = the<Scene>().findObj(message.instance_id))
			handler(*obj, message);
	});
}

// Registers a handler for messages about the current scene.
template <class M> void onHere(void (*handler)(const M &))
{
	the<GameSocket>().on<M>([handler](const M &message) {
		if(isHere(message.scene_id))
			handler(message);
	});
}
}

void subscribeToSceneMessages()
{
	onObj<WalkVelocityChanged>(walk);
	onObj<WalkStopped>([](Obj &obj, const WalkStopped &at) { stopRemoteWalk(obj, {float(at.x), float(at.y)}); });
	onObj<WalkOrdered>([](Obj &obj, const WalkOrdered &to) { obj.walkTo({float(to.x), float(to.y)}); });
	onObj<SkillMoveLaunched>(strike);
	onObj<FighterThrownUp>(flyUp);
	onObj<FighterPushedBack>(push);
	onObj<MonsterJumpedIn>(jumpIn);
	onObj<FighterAttributeChanged>(updateAttribute);
	onObj<ItemPickedUp>(pickUp);
	onHere(add);
	onHere(summon);
	onHere(revive);
	onHere(drop);

	auto &socket = the<GameSocket>();
	socket.on<FighterLifeChanged>(updateLife);
	the<Riders>().start(&DATA_SCENE_USER::mount_id, [](Role &who, int mount) {
		if(the<Game>().isTown()) // if the player was called into a fight meanwhile, his mount stays behind
			the<SceneController>().load_mount(who, mount);
	});
	socket.on<PlayerMountChanged>(changeMount);
	socket.on<AreaCleared>([](const AreaCleared &area) {
		if(isHere(area.scene_id))
			the<BattleCourse>().onAreaClearedByServer();
	});
	socket.on<TappedSkillLevel>([](const TappedSkillLevel &tapped) {
		const Obj *obj = the<Scene>().findObj(tapped.player_id);
		if(obj && obj->skillMove)
			obj->skillMove->changeQTESkillLevel(tapped.level);
	});

	const auto onAllEntered = [] { the<Event>().Trigger(ON_ALL_ROLES_ENTER_SCENE); };
	socket.on<FightReadiness>([onAllEntered](const FightReadiness &state) {
		if(state.flag == 1)
			onAllEntered();
	});
	socket.on<AllPlayersLoaded>(onAllEntered);
}
