#include "scene/SceneController.h"
#include "app/GameMgr.h"
#include "battle/fighter/Acts.h"
#include "config/GameCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/SceneCfg.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/Scheduler.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "features/dungeon/DungeonController.h"
#include "features/mount/MountController.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "scene/Dress.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "scene/SceneKind.h"
#include "scene/SceneOrders.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Mount.h"
#include "scene/brains/RoleBrain.h"
#include "scene/map/MapLayer.h"
#include "ui/AlertManager.h"
#include <ranges>
#include <utility>

namespace {
// If the server ignores a request to leave, the player is asked after LEAVES_WITHIN seconds to try again. A simulator
// answers its own request to enter a scene after ANSWERS_ITSELF_AFTER seconds.
constexpr double LEAVES_WITHIN = 10, ANSWERS_ITSELF_AFTER = 0.3;

Rect rectOf(const DATA_MAP_AREA &area)
{
	return {float(area.x), float(area.y), float(area.width), float(area.height)};
}

SceneConfig beginning(const DATA_MON_INIT_CONFIG &start)
{
	SceneConfig config;
	const auto put = [&](const char *key, const std::optional<std::string> &value) {
		if(value)
			config[key] = *value;
	};
	put("initOrient", start.orient);
	put("initState", start.state);
	put("initStateParam", start.state_param);
	return config;
}

// Preloads the player's figure. Otherwise only his name would be visible at first. Towns have too many players for
// that.
void requestFigure(const DATA_SCENE_USER &player)
{
	if(the<GameCfg>().serverMode || the<Game>().isTown())
		return;
	auto &preloads = the<ObjMgr>();
	preloads.requestArmCache(the<RoleTpltCfg>().getByCareerGender(player.career, player.gender).res_id);
	preloadEquipment(preloads, {.wing = player.wing_id, .weapon = player.shining_weapon}, player.career);
}

// Removes an object and its mount at once, so that later messages about it are ignored.
void removeAtOnce(Obj &who)
{
	who.removeSelf();
	the<Scene>().objLeaveScene(who);
}
}

void SceneController::start()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD12002>([this](const SCMD12002 &reply) { onEnterSceneReply(reply); });
	socket.on<SCMD12003>([this](const SCMD12003 &who) { onPlayerJoined(who.user); });
	socket.on<SCMD12004>([this](const SCMD12004 &who) { onObjLeft(who); });
	socket.on<SCMD12026>([this](const SCMD12026 &which) { onOtherPlayersHiddenOrShown(which); });
	// Updates the stored positions, since players and monsters may move before the scene has loaded.
	const auto goes = [this](const auto &to) {
		const auto put = [&](auto &record) { record.x = to.x, record.y = to.y; };
		if(const auto it = others.find(to.instance_id); it != others.end())
			put(it->second);
		for(auto &monster : monsters)
			if(monster.instance_id == to.instance_id)
				put(monster);
	};
	socket.on<SCMD12001>(goes);
	socket.on<SCMD12008>(goes);
	socket.on<SCMD12007>(goes);
	socket.on<SCMD12019>([goes](const SCMD12019 &way) {
		goes(SCMD12008{way.instance_id, way.jump_to_x, way.jump_to_y});
	});
	subscribeToSceneMessages();
}

// ---------------------------------------------------------------- requests of the player

// Simulators and sanity tests have no server, so they create its reply themselves.
void SceneController::enterScene(int64_t scene)
{
	const Monitored here("SceneController::enterScene");
	const CCMD12002 wish{.scene_id = ObjId(scene)};
	if(!the<GameCfg>().isSimulator()) {
		the<GameSocket>().sendUnlessReplyPending(wish);
		return;
	}
	the<GameSocket>().send(wish);
	SCMD12002 reply{.scene = ObjId(scene)};
	if(const SceneRow *row = the<SceneCfg>().get(scene))
		reply.self = DATA_SCENE_SELF{int16_t(row->bornX), int16_t(row->bornY)};
	the<Scheduler>().delayCall([this, reply] { onEnterSceneReply(reply); }, ANSWERS_ITSELF_AFTER);
}

void SceneController::leaveDungeon()
{
	cclog("send leave dungeon request");
	// Ignore requests from screens that close while the hero is already on his way to another scene.
	if(the<Game>().isTown() || !filled)
		return;
	// The player may tap twice. A second request would close the screen that opens in town.
	if(leaveTimer.isRunning())
		return;
	the<GameSocket>().send(CCMD12005{});
	startCheckLeaveDungeonTimer();
	darkenBattlefield();
}

// Called when the result screen has closed. Darkens the empty battlefield until the server lets the player leave.
void SceneController::darkenBattlefield()
{
	constexpr int AS_BEHIND_DIALOGS = 163;
	const auto scene = the<GameMgr>().getGameScene();
	if(!scene)
		return;
	const auto veil = std::make_shared<Fill>(the<Theatre>().visibleSize(), INK, AS_BEHIND_DIALOGS);
	scene->add(veil, LayerOrder::eUIEffect);
	leaveVeil = veil;
}

void SceneController::startCheckLeaveDungeonTimer()
{
	leaveTimer = the<Timers>().every(LEAVES_WITHIN, [this](double) {
		stopCheckLeaveDungeonTimer();
		leaveAlert =
			showAlert(AlertOK{.content = text("dungeon.retry_leave_dungeon"), .inFights = true, .okCallback = [this] {
								  leaveDungeon();
							  }});
	});
}

void SceneController::stopCheckLeaveDungeonTimer()
{
	leaveTimer.stop();
	if(const auto veil = leaveVeil.lock())
		veil->remove();
	if(const auto alert = leaveAlert.lock())
		hideAlert(alert);
	leaveAlert.reset();
}

void SceneController::sendEnterSceneDone()
{
	the<GameSocket>().send(CCMD12021{});
}

void SceneController::sendRequestNextDungeon()
{
	the<GameSocket>().send(CCMD12013{});
}

void SceneController::sendRequestNextArea()
{
	the<GameSocket>().send(CCMD12014{});
}

void SceneController::setOtherRoleVisible(bool on)
{
	othersHidden = !on;
	the<GameSocket>().send(CCMD12026{.hide_others = !on});
}

// ---------------------------------------------------------------- a new scene

void SceneController::onEnterSceneReply(const SCMD12002 &reply)
{
	const int64_t scene = reply.scene.value();
	if(reply.ret != 0)
		return cclog("scene %d can't be entered, ret=%d", scene, reply.ret);
	const SceneRow *row = the<SceneCfg>().get(scene);
	if(!row)
		return ccerr("scene %d not found", scene);
	hps.clear();
	others.clear();
	for(auto &player : reply.roles)
		others[player.player_id] = player;
	monsters = reply.mons;
	filled = othersHidden = false;
	stopCheckLeaveDungeonTimer();
	if(the<DungeonController>().isFirstCreateRoleDungeon(scene))
		the<RoleController>().log_event(LogEventType::eEnterCreateRoleDungeon, true);
	cclog("enter scene %d, total players %d total monster %d", scene, reply.roles.size(), reply.mons.size());
	the<SceneFeatures>().createBout(row->sceneType);
	the<Game>().calcBattleControlledByRemoteFlag(scene);
	resetHeroState();
	the<Event>().Trigger(ON_ENTER_SCENE_PREPARE, scene);
	std::optional<Vec2> at;
	if(reply.self)
		at = {float(reply.self->x), float(reply.self->y)};
	the<SceneEntry>().enterScene(scene, at, [this] { addPlayersAndMonsters(); });
	for(auto &player : reply.roles)
		requestFigure(player);
}

void SceneController::resetHeroState()
{
	MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return;
	hero->side.enemyType = {};
	hero->side.camp = {};
	hero->refloats.limit = 0;
	hero->moveLock.clear(); // may still be locked by the hero's last skill or by an enemy
	hero->attackLock.clear();
	hero->superBodyOverride = false;
	hero->ai().mEscDistAfterAtk = 0;
	hero->ai().mAISelectRandomSkill = false;
	hero->setNameColor(Color::GOLDEN);
	hero->removeShadowEffect();
}

void SceneController::addPlayersAndMonsters()
{
	filled = true;
	if(MainRole *hero = the<Game>().getMainRole())
		load_mount(*hero, getHeroMountId());
	for(auto &[id, player] : others)
		addPlayer(player);
	for(auto &record : std::exchange(monsters, {})) {
		// A monster that was revived while the scene was loading is already there.
		const bool isBack = the<Scene>().findObj(record.instance_id);
		if(const auto monster = isBack ? nullptr : createMon(record)) {
			the<Scene>().objJoinScene(monster);
			monster->interruptAndStand();
			applyReportedHp(*monster);
		}
	}
}

int SceneController::getHeroMountId() const
{
	const int type = the<Game>().getSceneType(), id = the<RoleController>().get_mount_id();
	if(type == SceneType::stParkour && id == 0)
		for(int first : the<MountController>().unlocked_mounts() | std::views::take(1))
			return first;
	return type == SceneType::stTown || type == SceneType::stParkour ? id : 0;
}

void SceneController::applyReportedHp(Obj &obj)
{
	const auto hp = get_hp_info(obj.getInstID());
	if(hp)
		obj.setHp(*hp);
	const auto *role = dynamic_cast<const Role *>(&obj);
	if(role && role->mMonTplt)
		return; // a ghost is a dead player and can't die again
	// Some fighters may be dead already when the player enters.
	const bool lies = the<Game>().isBattleControlledByRemote() && obj.attr.hpLim > 0 && obj.attr.hp <= 0;
	if(hp == 0 || lies)
		obj.forceDeath();
}

// ---------------------------------------------------------------- joining and leaving

void SceneController::onPlayerJoined(const DATA_SCENE_USER &player)
{
	cclog("player %d entered.", player.player_id.value());
	others[player.player_id] = player;
	filled ? addPlayer(player) : requestFigure(player);
}

void SceneController::addPlayer(const DATA_SCENE_USER &player)
{
	if(player.player_id == the<RoleController>().getRoleID())
		return; // the server's list of all players may include the player himself
	if(Obj *before = the<Scene>().findObj(player.player_id))
		removeAtOnce(*before);
	const auto role = createOtherRole(player);
	the<Scene>().objJoinScene(role);
	role->interruptAndStand();
	applyReportedHp(*role);
	role->updateHpDisplay(); // the player's life bar may still show the value from the last map
}

void SceneController::onObjLeft(const SCMD12004 &who)
{
	if(who.scene.value() != the<Game>().getSceneID())
		return;
	others.erase(who.instance_id);
	hps.erase(who.instance_id); // outdated if the player comes back
	std::erase_if(monsters, [&](auto &it) { return it.instance_id == who.instance_id; });
	if(Obj *obj = the<Scene>().findObj(who.instance_id))
		removeAtOnce(*obj);
}

void SceneController::onOtherPlayersHiddenOrShown(const SCMD12026 &which)
{
	if(which.scene.value() != the<Game>().getSceneID())
		return;
	if(!which.hide_others) {
		for(auto &player : which.roles)
			onPlayerJoined(player);
		return;
	}
	for(Obj *other : the<Scene>().findObjsByType(ObjType::eRole))
		removeAtOnce(*other);
	others.clear();
}

const DATA_SCENE_USER *SceneController::getOtherRoleInfo(ObjId player) const
{
	const auto it = others.find(player);
	return it == others.end() ? nullptr : &it->second;
}

void SceneController::storePlayerLook(ObjId player, int DATA_SCENE_USER::*field, int id)
{
	if(const auto it = others.find(player); it != others.end())
		it->second.*field = id;
}

void SceneController::onPlayerRenamed(ObjId player, const std::string &name)
{
	if(const auto it = others.find(player); it != others.end())
		it->second.name = name;
}

std::optional<int64_t> SceneController::get_hp_info(ObjId id) const
{
	const auto it = hps.find(id);
	return it == hps.end() ? std::nullopt : std::optional(it->second);
}

// ---------------------------------------------------------------- creating players and monsters

std::shared_ptr<Role> SceneController::createOtherRole(const DATA_SCENE_USER &player)
{
	const MonsterRow *ghost = nullptr;
	if(sceneKind(the<Game>().getSceneType()).ghosts && player.battle_attr &&
	   get_hp_info(player.player_id).value_or(player.battle_attr->hp) <= 0)
		ghost = the<MonsterCfg>().get(GHOST_MON_ID);
	const RoleTpltRow &looks = the<RoleTpltCfg>().getByCareerGender(player.career, player.gender);
	const auto role =
		std::static_pointer_cast<Role>(the<ObjMgr>().create(ObjType::eRole, ghost ? ghost->res_id : looks.res_id));
	role->mTpltID = ghost ? ghost->res_id : looks.id;
	if(ghost)
		role->initWithBaseMon(*ghost);
	role->mCareer = player.career;
	role->mGender = player.gender;
	role->setName(player.name, Color::WHITE);
	role->setInstID(player.player_id);
	role->setPosition(player.x, player.y);
	role->mVip = player.vip;
	role->mLvl = player.lv;
	if(player.battle_attr)
		role->apply_data_battle_attr(*player.battle_attr);
	if(the<GameCfg>().serverMode)
		role->updateJadeStoneSuite(player.jade_stone_suite_id);
	else {
		load_mount(*role, player.mount_id);
		dress(*role, {player.wing_id, player.title_id, player.jade_stone_suite_id, player.shining_weapon});
	}
	the<Event>().Trigger(ON_SCENE_ROLE_ADDED, *role);
	return role;
}

std::shared_ptr<Monster> SceneController::createMon(const DATA_SCENE_MON &record,
													const std::optional<DATA_MAP_AREA> &area,
													const std::optional<DATA_MON_INIT_CONFIG> &start)
{
	auto monster = std::dynamic_pointer_cast<Monster>(the<ObjMgr>().getWithInstID(record.instance_id));
	// If other monsters appeared before the map was read, the ids of preloaded monsters differ from the server's.
	if(!monster || monster->row.id != record.mid) {
		ccwarn("monster %d not preloaded, instance_id=%d", record.mid, record.instance_id.value());
		monster = std::dynamic_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, record.mid));
	}
	if(!monster)
		return nullptr;
	monster->mTpltID = record.mid;
	monster->setInstID(record.instance_id);
	monster->setPosition(record.x, record.y);
	monster->actArea = area ? std::optional(rectOf(*area)) : the<Scene>().areas.current;
	the<MapLayer>().incMonsterCountInCurArea();
	if(record.battle_attr)
		monster->apply_data_battle_attr(*record.battle_attr);
	record.dir == 0 ? monster->turnLeft() : monster->turnRight();
	if(start)
		monster->initSceneConfig(beginning(*start));
	if(record.speed_x || record.speed_y)
		monster->startWalk({.velocity = {float(record.speed_x), float(record.speed_y)}, .mayLeaveArea = true});
	the<Event>().Trigger(ON_SCENE_MON_ADDED, *monster);
	return monster;
}

void SceneController::load_mount(Role &rider, int mountId)
{
	const Mount *under = rider.riding.mount();
	if(under && under->mTpltID == mountId)
		return;
	if(const auto old = rider.riding.offMount())
		old->removeSelf();
	if(mountId <= 0)
		return;
	const auto mount = std::dynamic_pointer_cast<Mount>(the<ObjMgr>().create(ObjType::eMount, mountId));
	if(!mount)
		return;
	mount->mTpltID = mountId;
	mount->setPosition(rider.position());
	the<Scene>().objJoinScene(mount);
	rider.riding.onMount(mount);
}
