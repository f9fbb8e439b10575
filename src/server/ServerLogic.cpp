#include "server/ServerLogic.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Acts.h"
#include "battle/fighter/RemoteWalk.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/SceneCfg.h"
#include "core/Log.h"
#include "features/skill/SkillController.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/actors/Role.h"
#include "scene/brains/RoleBrain.h"
#include "scene/map/MapLayer.h"
#include "server/ServerSocket.h"

namespace {
constexpr Vec2 FIRST_AREA{200, 150};
constexpr double STEPS_ASIDE = 300; // distance that a hero without a client steps aside after each attack

// Listens for messages about a fighter in the scene. A message without a known id is ignored.
template <ClientMessage M> void onObj(void (*what)(Obj &, const M &))
{
	the<ServerSocket>().addMessageListener<M>([what](const M &message) {
		std::optional<ObjId> id = message.instance_id;
		if(Obj *obj = id ? the<Scene>().findObj(*id) : nullptr)
			what(*obj, message);
	});
}

Vec2 velocityOf(const Obj &obj)
{
	const auto *walk = obj.currentActAs<Walk>();
	return walk ? walk->velocity() : Vec2{};
}
}

DATA_SCENE_MON to_data_scene_mon(const Monster &monster)
{
	const Vec2 at = monster.position(), speed = velocityOf(monster);
	return {.instance_id = monster.getInstID(),
			.mid = monster.mTpltID,
			.x = int16_t(at.x),
			.y = int16_t(at.y),
			.dir = !monster.isFaceLeft(),
			.speed_x = int16_t(speed.x),
			.speed_y = int16_t(speed.y),
			.battle_attr = monster.get_data_battle_attr(),
			.mon_init_config = getMonsterInitConfig(monster)};
}

std::optional<DATA_MON_INIT_CONFIG> getMonsterInitConfig(const Monster &monster)
{
	if(!monster.hasSceneConfig())
		return {};
	const auto value = [&](const char *key) {
		const auto it = monster.getSceneConfig().find(key);
		return it == monster.getSceneConfig().end() ? std::nullopt : std::optional(it->second);
	};
	return DATA_MON_INIT_CONFIG{value("initOrient"), value("initState"), value("initStateParam")};
}

Killer findKiller(const Obj &attacker)
{
	const Side &side = attacker.side;
	return side.type == ObjType::eFlyEffect ? Killer{side.ownerType, side.owner} : Killer{side.type, side.id};
}

// ---------------------------------------------------------------- listening

template <class M> void ServerLogic::addListener(void (ServerLogic::*to)(const M &))
{
	the<ServerSocket>().addMessageListener<M>([this, to](const M &message) { (this->*to)(message); });
}

void ServerLogic::init()
{
	authority = std::make_shared<HostAuthority>();
	the<Scene>().authority = authority;
	the<ServerSocket>().addMessageListener<CCMD12001>([this](const CCMD12001 &walk) {
		Obj *obj = walk.instance_id ? the<Scene>().findObj(*walk.instance_id) : nullptr;
		if(!obj)
			return;
		authority->quiet = true; // the game server has already told the clients
		startRemoteWalk(*obj, {float(walk.x), float(walk.y)}, {float(walk.speed_x), float(walk.speed_y)});
		authority->quiet = false;
	});
	onObj<CCMD12004>([](Obj &obj, const CCMD12004 &) { the<Scene>().objLeaveScene(obj); });
	addListener(&ServerLogic::onAddMonster);
	onObj<CCMD12007>([](Obj &obj, const CCMD12007 &to) { obj.walkTo({float(to.x), float(to.y)}); });
	onObj<CCMD12008>([](Obj &obj, const CCMD12008 &at) { stopRemoteWalk(obj, {float(at.x), float(at.y)}); });
	onObj<CCMD12009>([](Obj &obj, const CCMD12009 &skill) {
		startRemoteSkillAttack(obj, skill.dir, skill.skill_id, skill.skill_lv, skill.posture_index);
	});
	addListener(&ServerLogic::onLifeReported);
	addListener(&ServerLogic::onGoToNextArea);
	addListener(&ServerLogic::onSnapshotRequested);
	addListener(&ServerLogic::onCreateScene);
	addListener(&ServerLogic::onPlayerJoined);
	addListener(&ServerLogic::onHandPlayerToAI);
	the<ServerSocket>().addMessageListener<CCMD12606>(
		[](const CCMD12606 &pause) { pause.flag == 1 ? the<Game>().pause() : the<Game>().resume(); });
	addListener(&ServerLogic::onSwitchMonsterAI);
	addListener(&ServerLogic::onPickUp);
	the<ServerSocket>().addMessageListener<CCMD12020>([](const CCMD12020 &tapped) {
		const Obj *obj = the<Scene>().findObj(tapped.player_id);
		if(obj && obj->skillMove)
			obj->skillMove->changeQTESkillLevel(tapped.level);
	});
	hits = the<Event>().Register(
		OBJ_BE_ATTACKED, [this](Obj &attacker, Obj &victim, double damage) { beAttacked(attacker, victim, damage); });
	deaths = the<Event>().Register(ON_MONSTER_REAL_DEATH, [this](Monster &monster) { onMonsterDied(monster); });
}

void ServerLogic::update(double dt)
{
	the<Scene>().step(dt);
	if(rules && !the<Scene>().paused)
		rules->step(dt);
}

int ServerLogic::getSceneType() const
{
	const SceneRow *row = the<SceneCfg>().get(sceneId.value());
	return row ? row->sceneType : 0;
}

// ---------------------------------------------------------------- the scene

void ServerLogic::onCreateScene(const CCMD12601 &message)
{
	if(sceneId)
		return ccerr("scene alreay created");
	const SceneRow *row = the<SceneCfg>().get(message.scene_id.value());
	if(!row)
		return ccerr("scene %d not found", message.scene_id.value());
	sceneId = message.scene_id;
	ccinfo("mSceneId=%d", sceneId.value());
	rules = createSceneRules(row->sceneType);
	the<Game>().setSceneID(sceneId.value());
	auto &map = the<MapLayer>();
	map.changeTiledMap(row->sceneId);
	the<ObjMgr>().startPreload({});
	the<Scene>().areas.current = map.getArea(FIRST_AREA);
	map.startArea();
	map.readyAll();
	ready = true;
	if(rules)
		rules->onSceneReady();
}

void ServerLogic::onPlayerJoined(const CCMD12602 &message)
{
	if(!sceneId)
		return;
	const auto role = the<SceneController>().createOtherRole(message.player);
	appearances[message.player.player_id] = message.player;
	if(the<Scene>().findObj(message.player.player_id))
		return; // the hero is already in the scene and stays unchanged
	role->attachedData<Hosted>().line = message.line;
	the<Scene>().objJoinScene(role);
	role->interruptAndStand();
}

void ServerLogic::onSnapshotRequested(const CCMD12600 &message)
{
	if(!sceneId)
		return;
	SCMD12600 seen;
	for(Obj *obj : the<Scene>().getObjs())
		if(obj->getType() == ObjType::eRole) {
			if(message.line == 0 || obj->attachedData<Hosted>().line == message.line)
				seen.roles.push_back(to_data_scene_user(dynamic_cast<Role &>(*obj)));
		} else if(obj->getType() == ObjType::eMonster)
			seen.mons.push_back(to_data_scene_mon(dynamic_cast<Monster &>(*obj)));
	sendToClients(seen);
}

DATA_SCENE_USER ServerLogic::to_data_scene_user(Role &role) const
{
	const auto known = appearances.find(role.getInstID());
	DATA_SCENE_USER told = known == appearances.end() ? DATA_SCENE_USER() : known->second;
	const Vec2 at = role.position(), speed = velocityOf(role);
	told.player_id = role.getInstID();
	told.name = role.getName();
	told.career = role.mCareer;
	told.gender = role.mGender;
	told.lv = role.mLvl;
	told.x = at.x;
	told.y = at.y;
	told.speed_x = speed.x;
	told.speed_y = speed.y;
	told.mount_id = 0;
	told.vip = role.mVip;
	told.battle_attr = role.get_data_battle_attr();
	return told;
}

void ServerLogic::onHandPlayerToAI(const CCMD12605 &message)
{
	auto *role = dynamic_cast<Role *>(the<Scene>().findObj(message.player_id));
	if(!role)
		return;
	the<SkillController>().setOtherRoleSkillInfoList(message.player_id, message.skill_infos);
	role->attachedData<Hosted>().mSyncWalkFlag = true;
	role->ai().mEscDistAfterAtk = STEPS_ASIDE;
	role->AIStart();
}

void ServerLogic::onSwitchMonsterAI(const CCMD12607 &message)
{
	if(message.flag == 1)
		return the<Scene>().startMonAI();
	the<Scene>().stopMonAI();
	for(Obj *obj : the<Scene>().findObjsByType(ObjType::eMonster))
		if(dynamic_cast<Monster &>(*obj).isFighting)
			obj->stand();
}

void ServerLogic::onAddMonster(const CCMD12006 &message)
{
	if(!sceneId)
		return;
	if(the<Scene>().findObj(message.mon.instance_id))
		return ccerr("mon alreay created");
	if(const auto monster = the<SceneController>().createMon(message.mon))
		the<Scene>().objJoinScene(monster);
}

void ServerLogic::onLifeReported(const CCMD12012 &message)
{
	Obj *obj = the<Scene>().findObj(message.instance_id);
	if(!obj)
		return;
	if(obj->attr.hp <= 0 && message.hp > 0)
		obj->resetState();
	obj->setHp(message.hp);
	if(message.hp <= 0)
		obj->forceDeath();
	if(message.hp_lim > 0)
		obj->attr.hpLim = message.hp_lim;
}

void ServerLogic::onGoToNextArea(const CCMD12014 &)
{
	ccinfo("handlerGoToNextArea");
	if(!sceneId)
		return;
	areaPassed = false;
	if(the<MapLayer>().goNextArea() > 0) // the clients run through a looping map first, which the host skips
		the<MapLayer>().startNormalArea();
	the<Scene>().startMonAI();
}

void ServerLogic::onPickUp(const CCMD12025 &message)
{
	auto *role = dynamic_cast<Role *>(the<Scene>().findObj(message.player_id));
	auto *item = dynamic_cast<DropItem *>(the<Scene>().findObj(message.instance_id));
	if(role && item && role->attr.hp > 0)
		collect(*item, role);
}

void ServerLogic::collect(DropItem &item, Role *collector)
{
	the<Event>().Trigger(ON_REMOTE_DROP_ITEM_COLLECTED, item, collector);
	sendToClients(SCMD12025{item.getInstID(), collector ? collector->getInstID() : ObjId()});
	the<Scene>().objLeaveScene(item);
}

// ---------------------------------------------------------------- deaths

void ServerLogic::beAttacked(Obj &attacker, Obj &victim, double damage)
{
	const Killer by = findKiller(attacker);
	const bool dead = victim.attr.hp <= 0;
	if(dead)
		sendToClients(SCMD12011{uint8_t(victim.getType()), victim.getInstID(), uint8_t(by.type), by.id});
	if(victim.getType() != ObjType::eMonster || by.type != ObjType::eRole)
		return;
	sendToClients(SCMD12010{by.id, victim.getInstID().lower32Bits(), int(damage)});
	if(!dead)
		return;
	if(the<MapLayer>().checkOneForAllInCurArea(victim.mTpltID))
		for(Monster *it : the<Scene>().getAreaMonsters(true))
			it->forceDeath();
	checkAreaPassed();
}

// Also checks the area, since beAttacked only does so for monsters that were killed by a player.
void ServerLogic::onMonsterDied(Monster &monster)
{
	if(monster.getType() != ObjType::eMonster)
		return;
	the<BattleCourse>().killMonster();
	checkAreaPassed();
}

void ServerLogic::checkAreaPassed()
{
	const auto &map = the<MapLayer>();
	if(areaPassed || map.moreWavesInCurArea() || !the<Scene>().getAreaMonsters(true).empty())
		return;
	areaPassed = true;
	sendToClients(SCMD12604{});
	ccinfo("all area mon is killed");
	if(map.getNextArea())
		return;
	ccinfo("send sendPassDungeon");
	the<Event>().Trigger(ON_REMOTE_PASS_DUNGEON);
	sendToClients(SCMD12603{});
}
