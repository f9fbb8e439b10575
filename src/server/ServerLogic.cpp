/*
 * Leads the battle of one scene on the host. init connects messages and events to their handlers,
 * onCreateScene then loads the map, and update moves the scene and its extra rules forward.
 * Messages change fighters directly or make them act. Kills lead from onFighterHit and
 * onMonsterDied to checkAreaPassed, which reports a passed area and, after the last one, the won
 * dungeon. EnterNextArea opens that check again for the following area.
 */
#include "server/ServerLogic.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Acts.h"
#include "battle/fighter/RemoteWalk.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/SceneCfg.h"
#include "core/Log.h"
#include "features/skill/SkillController.h"
#include "scene/AreaFight.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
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
constexpr bool ONLY_LIVING = true; // for finding monsters

// Listens for messages about a fighter in the scene. A message without a known id is ignored.
template <ClientMessage M> void addFighterListener(void (*listener)(Obj &, const M &))
{
	the<ServerSocket>().addMessageListener<M>([listener](const M &message) {
		// The optional takes in both kinds of messages, those with a plain id and those whose id
		// may be absent.
		const std::optional<ObjId> id = message.instance_id;
		Obj *obj = id ? the<Scene>().findObj(*id) : nullptr;
		if(obj)
			listener(*obj, message);
	});
}

Vec2 getVelocity(const Obj &obj)
{
	const auto *walk = obj.currentActAs<Walk>();
	return walk ? walk->velocity() : Vec2{};
}
}

DATA_SCENE_MON to_data_scene_mon(const Monster &monster)
{
	const Vec2 position = monster.position(), velocity = getVelocity(monster);
	return {.instance_id = monster.getInstID(),
			.mid = monster.mTpltID,
			.x = int16_t(position.x),
			.y = int16_t(position.y),
			.dir = !monster.isFaceLeft(),
			.speed_x = int16_t(velocity.x),
			.speed_y = int16_t(velocity.y),
			.battle_attr = monster.get_data_battle_attr(),
			.mon_init_config = getMonsterInitConfig(monster)};
}

std::optional<DATA_MON_INIT_CONFIG> getMonsterInitConfig(const Monster &monster)
{
	// No scene config gives an empty result, while a config without these keys gives a result with
	// three empty fields.
	if(!monster.hasSceneConfig())
		return {};
	const auto findSetting = [&](const char *key) {
		const auto setting = monster.getSceneConfig().find(key);
		return setting == monster.getSceneConfig().end() ? std::nullopt : std::optional(setting->second);
	};
	return DATA_MON_INIT_CONFIG{findSetting("initOrient"), findSetting("initState"), findSetting("initStateParam")};
}

Killer findKiller(const Obj &attacker)
{
	const Side &side = attacker.side;
	// A bullet's hit belongs to its owner: if hero 7 shoots, the side's type is eFlyEffect and the
	// result is {eRole, 7}, so that onFighterHit treats it as a hit by a player.
	const bool isBullet = side.type == ObjType::eFlyEffect;
	return isBullet ? Killer{side.ownerType, side.owner} : Killer{side.type, side.id};
}

// ---------------------------------------------------------------- listening

template <class M> void ServerLogic::addListener(void (ServerLogic::*handler)(const M &))
{
	the<ServerSocket>().addMessageListener<M>([this, handler](const M &message) { (this->*handler)(message); });
}

void ServerLogic::init()
{
	// Kept here as well as in the Scene, because onWalk needs access to `quiet`.
	authority = std::make_shared<HostAuthority>();
	the<Scene>().authority = authority;

	addListener(&ServerLogic::onWalk);
	addFighterListener<RemoveFromScene>([](Obj &obj, const RemoveFromScene &) { the<Scene>().objLeaveScene(obj); });
	addListener(&ServerLogic::onAddMonster);
	addFighterListener<OrderWalk>([](Obj &obj, const OrderWalk &to) { obj.walkTo({float(to.x), float(to.y)}); });
	addFighterListener<ReportWalkStopped>([](Obj &obj, const ReportWalkStopped &at) {
		stopRemoteWalk(obj, {float(at.x), float(at.y)});
	});
	addFighterListener<ReportSkillMoveLaunched>([](Obj &obj, const ReportSkillMoveLaunched &skill) {
		startRemoteSkillAttack(obj, skill.dir, skill.skill_id, skill.skill_lv, skill.posture_index);
	});

	addListener(&ServerLogic::onLifeReported);
	addListener(&ServerLogic::onGoToNextArea);
	addListener(&ServerLogic::onSnapshotRequested);
	addListener(&ServerLogic::onCreateScene);
	addListener(&ServerLogic::onPlayerJoined);
	addListener(&ServerLogic::onHandPlayerToAI);
	addListener(&ServerLogic::onPauseOrResume);
	addListener(&ServerLogic::onSwitchMonsterAI);
	addListener(&ServerLogic::onPickUp);
	addListener(&ServerLogic::onQuickTimeEventTapped);

	hits = the<Event>().Register(
		OBJ_BE_ATTACKED, [this](Obj &attacker, Obj &victim, double damage) { onFighterHit(attacker, victim, damage); });
	deaths = the<Event>().Register(ON_MONSTER_REAL_DEATH, [this](Monster &monster) { onMonsterDied(monster); });
}

void ServerLogic::onWalk(const ReportWalkVelocity &walk)
{
	Obj *obj = walk.instance_id ? the<Scene>().findObj(*walk.instance_id) : nullptr;
	if(!obj)
		return;
	authority->quiet = true; // the game server has already told the clients
	startRemoteWalk(*obj, {float(walk.x), float(walk.y)}, {float(walk.speed_x), float(walk.speed_y)});
	// Walks that the host decides on later must be reported again.
	authority->quiet = false;
}

void ServerLogic::update(double dt)
{
	the<Scene>().step(dt);
	// The rules come after the fighters, so they see this frame's positions. They rest during a
	// pause, whereas the Scene is stepped even then.
	if(rules && !the<Scene>().paused)
		rules->step(dt);
}

int ServerLogic::getSceneType() const
{
	// Needs a scene id, so it may only be called after onCreateScene has set one. An unknown scene
	// has type 0.
	const SceneRow *row = the<SceneCfg>().get(sceneId.value());
	return row ? row->sceneType : 0;
}

// ---------------------------------------------------------------- the scene

void ServerLogic::onCreateScene(const CreateBattleScene &message)
{
	constexpr Vec2 POINT_IN_FIRST_AREA{200, 150};
	if(sceneId)
		return ccerr("scene alreay created");
	// Checked before sceneId is set, so that after an unknown scene another message can still
	// create one.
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
	the<Scene>().areas.current = map.getArea(POINT_IN_FIRST_AREA);
	map.startArea();
	map.readyAll();

	// Until here sendMonster stays silent, so the monsters that the map brings along aren't
	// announced one by one.
	ready = true;
	if(rules)
		rules->onSceneReady();
}

void ServerLogic::onPlayerJoined(const AddPlayerToScene &message)
{
	if(!sceneId)
		return;
	const auto role = the<SceneController>().createOtherRole(message.player);
	// Stored even for a hero who is already in the scene, so that later snapshots show the new
	// data. His line, however, stays as it was.
	appearances[message.player.player_id] = message.player;
	if(the<Scene>().findObj(message.player.player_id))
		return; // the hero is already in the scene and stays unchanged
	role->attachedData<Hosted>().line = message.line;
	the<Scene>().objJoinScene(role);
	role->interruptAndStand();
}

void ServerLogic::onSnapshotRequested(const RequestBattleSnapshot &message)
{
	if(!sceneId)
		return;
	const bool includesAllLines = message.line == 0;
	BattleSnapshot snapshot;
	for(Obj *obj : the<Scene>().getObjs()) {
		if(obj->getType() == ObjType::eRole) {
			if(includesAllLines || obj->attachedData<Hosted>().line == message.line)
				snapshot.roles.push_back(to_data_scene_user(dynamic_cast<Role &>(*obj)));
		} else if(obj->getType() == ObjType::eMonster) {
			snapshot.mons.push_back(to_data_scene_mon(dynamic_cast<Monster &>(*obj)));
		}
	}
	sendToClients(snapshot);
}

DATA_SCENE_USER ServerLogic::to_data_scene_user(Role &role) const
{
	DATA_SCENE_USER user;
	// The data from joining is only the base. The values set below come from the hero as he is
	// now, and the rest keeps what the player joined with.
	const auto appearance = appearances.find(role.getInstID());
	if(appearance != appearances.end())
		user = appearance->second;

	const Vec2 position = role.position(), velocity = getVelocity(role);
	user.player_id = role.getInstID();
	user.name = role.getName();
	user.career = role.mCareer;
	user.gender = role.mGender;
	user.lv = role.mLvl;
	user.x = position.x;
	user.y = position.y;
	user.speed_x = velocity.x;
	user.speed_y = velocity.y;
	user.mount_id = 0;
	user.vip = role.mVip;
	user.battle_attr = role.get_data_battle_attr();
	return user;
}

void ServerLogic::onHandPlayerToAI(const HandPlayerToAI &message)
{
	constexpr double DISTANCE_AFTER_ATTACK = 300; // the hero steps aside after each attack
	auto *role = dynamic_cast<Role *>(the<Scene>().findObj(message.player_id));
	if(!role)
		return;
	the<SkillController>().setOtherRoleSkillInfoList(message.player_id, message.skill_infos);
	// Set before the AI starts, since HostAuthority reports the hero's walks and skills only with
	// this flag. His first actions could otherwise be missing on the clients.
	role->attachedData<Hosted>().mSyncWalkFlag = true;
	role->ai().mEscDistAfterAtk = DISTANCE_AFTER_ATTACK;
	role->AIStart();
}

void ServerLogic::onPauseOrResume(const SetBattlePaused &message)
{
	const bool pauses = message.flag == 1;
	if(pauses)
		the<GameSpeed>().pause();
	else
		the<GameSpeed>().resume();
}

void ServerLogic::onSwitchMonsterAI(const SetMonstersActive &message)
{
	const bool turnsOn = message.flag == 1;
	if(turnsOn)
		return the<Scene>().startMonAI();
	the<Scene>().stopMonAI();
	// Only monsters in a fight are made to stand here.
	for(Obj *obj : the<Scene>().findObjsByType(ObjType::eMonster))
		if(dynamic_cast<Monster &>(*obj).isFighting)
			obj->stand();
}

void ServerLogic::onAddMonster(const AddMonsterToScene &message)
{
	if(!sceneId)
		return;
	if(the<Scene>().findObj(message.mon.instance_id))
		return ccerr("mon alreay created");
	if(const auto monster = the<SceneController>().createMon(message.mon))
		the<Scene>().objJoinScene(monster);
}

void ServerLogic::onLifeReported(const SetFighterLife &message)
{
	Obj *obj = the<Scene>().findObj(message.instance_id);
	if(!obj)
		return;
	// A revival, such as from 0 to 500 points: the state left by death is reset before the new
	// life is set.
	if(obj->attr.hp <= 0 && message.hp > 0)
		obj->resetState();
	obj->setHp(message.hp);
	if(message.hp <= 0)
		obj->forceDeath();
	// A limit of 0 leaves the current one unchanged.
	if(message.hp_lim > 0)
		obj->attr.hpLim = message.hp_lim;
}

void ServerLogic::onGoToNextArea(const EnterNextArea &)
{
	ccinfo("handlerGoToNextArea");
	if(!sceneId)
		return;
	// While this is true, checkAreaPassed returns at once, so the end of the new area would never
	// be reported.
	areaPassed = false;
	const bool leadsThroughLoopMap = MapLayer::isLoop(the<MapLayer>().goNextArea());
	if(leadsThroughLoopMap) // only the clients run through it
		the<MapLayer>().startNormalArea();
	the<Scene>().startMonAI();
}

void ServerLogic::onPickUp(const PickUpItem &message)
{
	auto *role = dynamic_cast<Role *>(the<Scene>().findObj(message.player_id));
	auto *item = dynamic_cast<DropItem *>(the<Scene>().findObj(message.instance_id));
	// Both casts also give null if the object is gone or of another class. The hero must be alive,
	// since he may have died after his client sent the message.
	if(role && item && role->attr.hp > 0)
		collect(*item, role);
}

void ServerLogic::onQuickTimeEventTapped(const ReportTappedSkillLevel &message)
{
	const Obj *obj = the<Scene>().findObj(message.player_id);
	if(obj && obj->skillMove)
		obj->skillMove->changeQTESkillLevel(message.level);
}

void ServerLogic::collect(DropItem &item, Role *collector)
{
	// The drop leaves the scene last, because the listeners and the message still use it. Without
	// a collector, the message carries a default ObjId.
	the<Event>().Trigger(ON_REMOTE_DROP_ITEM_COLLECTED, item, collector);
	sendToClients(ItemPickedUp{item.getInstID(), collector ? collector->getInstID() : ObjId()});
	the<Scene>().objLeaveScene(item);
}

// ---------------------------------------------------------------- deaths

void ServerLogic::onFighterHit(Obj &attacker, Obj &victim, double damage)
{
	const Killer killer = findKiller(attacker);
	const bool isDead = victim.attr.hp <= 0;
	if(isDead)
		sendToClients(FighterDied{uint8_t(victim.getType()), victim.getInstID(), uint8_t(killer.type), killer.id});

	const bool isMonsterHitByPlayer = victim.getType() == ObjType::eMonster && killer.type == ObjType::eRole;
	if(!isMonsterHitByPlayer)
		return;
	sendToClients(MonsterHurt{killer.id, victim.getInstID().lower32Bits(), int(damage)});
	if(!isDead)
		return;

	// For some monsters, one death ends the area for all: the others still living in it are killed
	// too.
	const bool endsArea = the<MapLayer>().checkOneForAllInCurArea(victim.mTpltID);
	if(endsArea)
		for(Monster *monster : the<Scene>().getAreaMonsters(ONLY_LIVING))
			monster->forceDeath();
	checkAreaPassed();
}

// Also checks the area, since onFighterHit only does so for monsters that were killed by a player.
void ServerLogic::onMonsterDied(Monster &monster)
{
	// A Monster object can have another type; its death then counts neither as a kill nor for the
	// area.
	if(monster.getType() != ObjType::eMonster)
		return;
	the<AreaFight>().killMonster();
	checkAreaPassed();
}

void ServerLogic::checkAreaPassed()
{
	const auto &map = the<MapLayer>();
	// One kill by a player can lead here twice, via the hit and the death; areaPassed lets only
	// the first report through. An area whose monsters are all dead still isn't passed while a
	// wave is to come.
	if(areaPassed || map.waves.moreWavesInCurArea() || !the<Scene>().getAreaMonsters(ONLY_LIVING).empty())
		return;
	areaPassed = true;
	sendToClients(HostedAreaCleared{});
	ccinfo("all area mon is killed");

	const bool isLastArea = !map.getNextArea();
	if(!isLastArea)
		return;
	ccinfo("send sendPassDungeon");
	the<Event>().Trigger(ON_REMOTE_PASS_DUNGEON);
	sendToClients(HostedDungeonWon{});
}
