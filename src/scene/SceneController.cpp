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
#include <utility>

namespace {
// If the server ignores a request to leave, the player is asked after this time to try again.
constexpr double LEAVE_TIMEOUT_SECONDS = 10;
constexpr double SIMULATOR_REPLY_SECONDS = 0.3; // until a simulator answers its own request to enter a scene

Rect toRect(const DATA_MAP_AREA &area)
{
	return {float(area.x), float(area.y), float(area.width), float(area.height)};
}

SceneConfig toSceneConfig(const DATA_MON_INIT_CONFIG &initial)
{
	SceneConfig config;
	if(initial.orient)
		config["initOrient"] = *initial.orient;
	if(initial.state)
		config["initState"] = *initial.state;
	if(initial.state_param)
		config["initStateParam"] = *initial.state_param;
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
void removeAtOnce(Obj &obj)
{
	obj.removeSelf();
	the<Scene>().objLeaveScene(obj);
}
}

void SceneController::start()
{
	auto &socket = the<GameSocket>();
	socket.on<SceneEntered>([this](const SceneEntered &reply) { onEnterSceneReply(reply); });
	socket.on<PlayerEnteredScene>([this](const PlayerEnteredScene &joined) { onPlayerJoined(joined.user); });
	socket.on<ObjectLeftScene>([this](const ObjectLeftScene &left) { onObjLeft(left); });
	socket.on<OtherPlayersHidden>([this](const OtherPlayersHidden &change) { onOtherPlayersHiddenOrShown(change); });

	// Updates the stored positions, since players and monsters may move before the scene has loaded.
	const auto storePosition = [this](const auto &message) {
		const auto player = otherPlayers.find(message.instance_id);
		if(player != otherPlayers.end()) {
			player->second.x = message.x;
			player->second.y = message.y;
		}
		for(auto &monster : monsters)
			if(monster.instance_id == message.instance_id) {
				monster.x = message.x;
				monster.y = message.y;
			}
	};
	socket.on<WalkVelocityChanged>(storePosition);
	socket.on<WalkStopped>(storePosition);
	socket.on<WalkOrdered>(storePosition);
	socket.on<MonsterJumpedIn>([storePosition](const MonsterJumpedIn &jump) {
		storePosition(WalkStopped{jump.instance_id, jump.jump_to_x, jump.jump_to_y});
	});

	subscribeToSceneMessages();
}

// ---------------------------------------------------------------- requests of the player

// Simulators and sanity tests have no server, so they create its reply themselves.
void SceneController::enterScene(int64_t scene)
{
	const Monitored here("SceneController::enterScene");
	const EnterScene request{.scene_id = ObjId(scene)};
	if(!the<GameCfg>().isSimulator()) {
		the<GameSocket>().sendUnlessReplyPending(request);
		return;
	}

	the<GameSocket>().send(request);
	SceneEntered reply{.scene = ObjId(scene)};
	if(const SceneRow *row = the<SceneCfg>().get(scene))
		reply.self = DATA_SCENE_SELF{int16_t(row->bornX), int16_t(row->bornY)};
	the<Scheduler>().delayCall([this, reply] { onEnterSceneReply(reply); }, SIMULATOR_REPLY_SECONDS);
}

void SceneController::leaveDungeon()
{
	cclog("send leave dungeon request");
	// Ignore requests from screens that close while the hero is already on his way to another scene.
	if(the<Game>().isTown() || !hasCreatedObjs)
		return;
	// The player may tap twice. A second request would close the screen that opens in town.
	if(leaveTimer.isRunning())
		return;

	the<GameSocket>().send(LeaveDungeon{});
	startCheckLeaveDungeonTimer();
	darkenBattlefield();
}

// Called when the result screen has closed. Darkens the empty battlefield until the server lets the player leave.
void SceneController::darkenBattlefield()
{
	constexpr int OPACITY = 163; // the same as behind dialogs
	const auto scene = the<GameMgr>().getGameScene();
	if(!scene)
		return;
	const auto veil = std::make_shared<Fill>(the<Theatre>().visibleSize(), INK, OPACITY);
	scene->add(veil, LayerOrder::eUIEffect);
	leaveVeil = veil;
}

void SceneController::startCheckLeaveDungeonTimer()
{
	leaveTimer = the<Timers>().every(LEAVE_TIMEOUT_SECONDS, [this](double) {
		stopCheckLeaveDungeonTimer();
		const auto retry = [this] { leaveDungeon(); };
		leaveAlert =
			showAlert(AlertOK{.content = text("dungeon.retry_leave_dungeon"), .inFights = true, .okCallback = retry});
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
	the<GameSocket>().send(ReportSceneLoaded{});
}

void SceneController::sendRequestNextDungeon()
{
	the<GameSocket>().send(EnterNextDungeon{});
}

void SceneController::sendRequestNextArea()
{
	the<GameSocket>().send(EnterNextArea{});
}

void SceneController::setOtherRoleVisible(bool on)
{
	othersHidden = !on;
	the<GameSocket>().send(SetOtherPlayersHidden{.hide_others = !on});
}

// ---------------------------------------------------------------- a new scene

void SceneController::onEnterSceneReply(const SceneEntered &reply)
{
	const int64_t scene = reply.scene.value();
	if(reply.ret != 0)
		return cclog("scene %d can't be entered, ret=%d", scene, reply.ret);
	const SceneRow *row = the<SceneCfg>().get(scene);
	if(!row)
		return ccerr("scene %d not found", scene);

	reportedHps.clear();
	otherPlayers.clear();
	for(auto &player : reply.roles)
		otherPlayers[player.player_id] = player;
	monsters = reply.mons;
	hasCreatedObjs = false;
	othersHidden = false;
	stopCheckLeaveDungeonTimer();

	if(the<DungeonController>().isFirstCreateRoleDungeon(scene))
		the<RoleController>().log_event(LogEventType::eEnterCreateRoleDungeon, true);
	cclog("enter scene %d, total players %d total monster %d", scene, reply.roles.size(), reply.mons.size());

	the<SceneFeatures>().createBout(row->sceneType);
	the<Game>().calcBattleControlledByRemoteFlag(scene);
	resetHeroState();
	the<Event>().Trigger(ON_ENTER_SCENE_PREPARE, scene);

	std::optional<Vec2> heroPosition;
	if(reply.self)
		heroPosition = {float(reply.self->x), float(reply.self->y)};
	the<SceneEntry>().enterScene(scene, heroPosition, [this] { addPlayersAndMonsters(); });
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
	hasCreatedObjs = true;
	if(MainRole *hero = the<Game>().getMainRole())
		load_mount(*hero, getHeroMountId());
	for(auto &[id, player] : otherPlayers)
		addPlayer(player);

	for(auto &record : std::exchange(monsters, {})) {
		if(the<Scene>().findObj(record.instance_id))
			continue; // a monster that was revived while the scene was loading
		const auto monster = createMon(record);
		if(!monster)
			continue;
		the<Scene>().objJoinScene(monster);
		monster->interruptAndStand();
		applyReportedHp(*monster);
	}
}

int SceneController::getHeroMountId() const
{
	const int sceneType = the<Game>().getSceneType();
	if(sceneType != SceneType::stTown && sceneType != SceneType::stParkour)
		return 0;

	const int chosenMountId = the<RoleController>().get_mount_id();
	const auto &ownMountIds = the<MountController>().unlocked_mounts();
	if(sceneType == SceneType::stParkour && chosenMountId == 0 && !ownMountIds.empty())
		return ownMountIds.front();
	return chosenMountId;
}

void SceneController::applyReportedHp(Obj &obj)
{
	const auto hp = get_hp_info(obj.getInstID());
	if(hp)
		obj.setHp(*hp);

	if(obj.isGhost())
		return;
	// Some fighters may be dead already when the player enters.
	const bool isDeadOnServer = the<Game>().isBattleControlledByRemote() && obj.attr.hpLim > 0 && obj.attr.hp <= 0;
	if(hp == 0 || isDeadOnServer)
		obj.forceDeath();
}

// ---------------------------------------------------------------- joining and leaving

void SceneController::onPlayerJoined(const DATA_SCENE_USER &player)
{
	cclog("player %d entered.", player.player_id.value());
	otherPlayers[player.player_id] = player;
	if(hasCreatedObjs)
		addPlayer(player);
	else
		requestFigure(player);
}

void SceneController::addPlayer(const DATA_SCENE_USER &player)
{
	if(player.player_id == the<RoleController>().getRoleID())
		return; // the server's list of all players may include the player himself
	if(Obj *oldRole = the<Scene>().findObj(player.player_id))
		removeAtOnce(*oldRole);

	const auto role = createOtherRole(player);
	the<Scene>().objJoinScene(role);
	role->interruptAndStand();
	applyReportedHp(*role);
	role->updateHpDisplay(); // the player's life bar may still show the value from the last map
}

void SceneController::onObjLeft(const ObjectLeftScene &left)
{
	if(left.scene.value() != the<Game>().getSceneID())
		return;

	otherPlayers.erase(left.instance_id);
	reportedHps.erase(left.instance_id); // outdated if the player comes back
	std::erase_if(monsters, [&](auto &it) { return it.instance_id == left.instance_id; });
	if(Obj *obj = the<Scene>().findObj(left.instance_id))
		removeAtOnce(*obj);
}

void SceneController::onOtherPlayersHiddenOrShown(const OtherPlayersHidden &change)
{
	if(change.scene.value() != the<Game>().getSceneID())
		return;

	if(!change.hide_others) {
		for(auto &player : change.roles)
			onPlayerJoined(player);
		return;
	}
	for(Obj *role : the<Scene>().findObjsByType(ObjType::eRole))
		removeAtOnce(*role);
	otherPlayers.clear();
}

const DATA_SCENE_USER *SceneController::getOtherRoleInfo(ObjId player) const
{
	const auto it = otherPlayers.find(player);
	return it == otherPlayers.end() ? nullptr : &it->second;
}

void SceneController::storePlayerLook(ObjId player, int DATA_SCENE_USER::*field, int id)
{
	const auto it = otherPlayers.find(player);
	if(it != otherPlayers.end())
		it->second.*field = id;
}

void SceneController::onPlayerRenamed(ObjId player, const std::string &name)
{
	const auto it = otherPlayers.find(player);
	if(it != otherPlayers.end())
		it->second.name = name;
}

std::optional<int64_t> SceneController::get_hp_info(ObjId id) const
{
	const auto it = reportedHps.find(id);
	return it == reportedHps.end() ? std::nullopt : std::optional(it->second);
}

// ---------------------------------------------------------------- creating players and monsters

std::shared_ptr<Role> SceneController::createOtherRole(const DATA_SCENE_USER &player)
{
	const MonsterRow *ghost = nullptr; // the body of a dead player, where the mode has one
	if(sceneKind(the<Game>().getSceneType()).ghosts && player.battle_attr &&
	   get_hp_info(player.player_id).value_or(player.battle_attr->hp) <= 0)
		ghost = the<MonsterCfg>().get(GHOST_MON_ID);

	const RoleTpltRow &looks = the<RoleTpltCfg>().getByCareerGender(player.career, player.gender);
	const int resId = ghost ? ghost->res_id : looks.res_id;
	const auto role = std::static_pointer_cast<Role>(the<ObjMgr>().create(ObjType::eRole, resId));
	if(ghost)
		role->initWithBaseMon(*ghost);
	else
		role->mTpltID = looks.id;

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
													const std::optional<DATA_MON_INIT_CONFIG> &initial)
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
	monster->actArea = area ? std::optional(toRect(*area)) : the<Scene>().areas.current;
	the<MapLayer>().waves.incMonsterCountInCurArea();
	if(record.battle_attr)
		monster->apply_data_battle_attr(*record.battle_attr);

	const bool facesLeft = record.dir == 0;
	if(facesLeft)
		monster->turnLeft();
	else
		monster->turnRight();
	if(initial)
		monster->initSceneConfig(toSceneConfig(*initial));
	if(record.speed_x || record.speed_y)
		monster->startWalk({.velocity = {float(record.speed_x), float(record.speed_y)}, .mayLeaveArea = true});
	the<Event>().Trigger(ON_SCENE_MON_ADDED, *monster);
	return monster;
}

void SceneController::load_mount(Role &rider, int mountId)
{
	const Mount *currentMount = rider.riding.mount();
	if(currentMount && currentMount->mTpltID == mountId)
		return;
	if(const auto oldMount = rider.riding.offMount())
		oldMount->removeSelf();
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
