#include "scene/Game.h"
#include "app/GameMgr.h"
#include "app/PlatformSdk.h"
#include "battle/BattleAuthority.h"
#include "battle/fighter/Obj.h"
#include "battle/show/BattleShow.h"
#include "battle/show/EffectMgr.h"
#include "config/GameCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/SceneCfg.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "features/story/StoryMgr.h"
#include "hud/Huds.h"
#include "hud/ObjTouch.h"
#include "scene/Authorities.h"
#include "scene/BattleCourse.h"
#include "scene/BattleReferee.h"
#include "scene/Dress.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/SceneFeature.h"
#include "scene/SceneKind.h"
#include "scene/TownNames.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapView.h"
#include "ui/DialogPad.h"
#include "ui/UIMgr.h"
#include <cmath>
#include <utility>

namespace {
constexpr double SORT_INTERVAL_SECONDS = 0.2;
}

Game::Game() = default;
Game::~Game() = default;

void Game::start(Stage &stage)
{
	resume();
	if(gameLayer)
		return;

	createLayers(stage);
	the<Scene>().show = show.get();
	the<BattleCourse>().start();
	the<BattleReferee>().start();
	if(!the<GameCfg>().serverMode)
		subscribeToTouches();
	the<UIMgr>().mayPurgeTextures = [] { return the<SceneEntry>().isInTown(); };
	hudSubscription = the<Scene>().events.connect([](const BattleEvent &event) { the<Huds>().lisUI(event); });
	gameLayer->everyFrame([this](double dt) { frame(dt); });
}

void Game::createLayers(Stage &stage)
{
	using namespace LayerOrder;
	auto &shaken = stage.addNew<Node>(); // shakes around the middle of the screen, wherever the camera is
	shaken.setDepth(eGameLayer);
	shaken.setSize(the<Theatre>().visibleSize());
	shaken.setAnchor({0.5f, 0.5f});
	shaken.setPosition(shaken.bounds().middle());
	gameLayer = &shaken.addNew<Node>();
	gameLayer->setScale(the<GameMgr>().getSceneScaleFactor());

	constexpr int BACKGROUND_COUNT = 5;
	std::vector<int> depths{eObjLayer, eMapLayer, eForegroundLayer, eEffectLayer, eMiddlegroundLayer};
	for(int i = 1; i <= BACKGROUND_COUNT; i++)
		depths.push_back(eBackgroundLayer + i);
	for(int depth : depths)
		gameLayer->add(std::make_shared<Node>(), depth, depth);

	show = std::make_unique<BattleShow>(*layer(eObjLayer), *layer(eEffectLayer), &shaken);
}

// Handles touches on objects of the scene, but not on the hero, who may stand in front of others.
void Game::subscribeToTouches()
{
	Node &objects = *layer(LayerOrder::eObjLayer);
	objects.addTouchListener({.began = [this, &objects](const Touch &touch) {
		auto objs = the<Scene>().getObjs();
		std::erase(objs, mainRole.get());
		onObjLayerTouch(touch, objects, objs);
		return false;
	}});
}

// In the runner mode, the hero is so fast that a long frame would carry him past things that he could have caught or
// avoided. Therefore, long frames are split into short steps, and a run is the same on every machine.
void Game::frame(double dt)
{
	constexpr double MAX_STEP = 1 / 120.0;
	constexpr double TOLERANCE = 0.01; // in steps, so that a frame of 1/60 s always has two
	the<PlatformSdk>().pollGamepad();
	int stepCount = 1;
	if(sceneKind(sceneType).splitsLongFrames)
		stepCount = std::max(1.0, std::ceil(dt / MAX_STEP - TOLERANCE));
	if(stepCount == 1)
		return update(dt);

	// The clock has already advanced by the whole frame.
	auto &clock = the<GameClock>();
	clock.tick(-dt);
	for(int i = 0; i < stepCount; i++) {
		clock.tick(dt / stepCount);
		update(dt / stepCount);
	}
}

void Game::update(double dt)
{
	const Monitored here("Game::update");
	auto &scene = the<Scene>();
	scene.destroyRemovedObjs();
	if(scene.paused) // The game is paused by a question, which the player can also answer with the gamepad.
		return the<DialogPad>().update(dt, the<Input>().pressedButtons());
	the<BattleCourse>().updateAreaChange();
	if(!scene.areas.current)
		return;

	the<MapView>().update(dt);
	scene.step(dt);
	const double now = the<GameClock>().timeSinceAppStart();
	if(now - lastSortTime > SORT_INTERVAL_SECONDS) {
		// On loop maps, objects appear outside of the area and have to be sorted as well.
		show->sortObjectsByDepth(scene, the<MapView>().getMapMode() == MapMode::eInfinite);
		if(isTown())
			separateOverlappingNames(scene);
		lastSortTime = now;
	}

	the<Huds>().updateView(dt);
	applyPendingBodyChanges();
	the<EffectMgr>().update(*layer(LayerOrder::eEffectLayer));
	the<BattleCourse>().checkEmptyAreaCrossed();
}

Node *Game::layer(int depth) const
{
	const Node *layersParent = pausedLayers.layersParent() ? pausedLayers.layersParent() : gameLayer;
	return layersParent ? layersParent->findChild(depth) : nullptr;
}

void Game::setSceneID(int64_t id)
{
	const SceneRow *row = the<SceneCfg>().get(id);
	sceneId = id;
	sceneType = row ? row->sceneType : 0;
}

// ---------------------------------------------------------------- the hero

void Game::createMainRole()
{
	if(the<GameCfg>().serverMode)
		return; // a battle host has no player
	const auto &player = the<RoleController>();
	if(mainRole) {
		mainRole->brain->stop();
		mainRole->riding.offMount();
		mainRole->unchangeBody();
		applyPendingBodyChanges(); // change the body now, since the next scene may begin before the next frame
		mainRole->assignSubArea({});
		mainRole->setName(player.get_name()); // the player may have changed it just before the connection was lost
		return;
	}

	constexpr int DEFAULT_RES_ID = 3;
	constexpr Vec2 POSITION_BEFORE_FIRST_SCENE{300, 200};
	if(player.get_gender() == GenderType::Unknown)
		ccwarn("FIXIT: createMainRole before getting correct RoleInfo");
	const RoleTpltRow &looks = the<RoleTpltCfg>().getByCareerGender(player.get_career(), player.get_gender());
	const int resId = looks.res_id > 0 ? looks.res_id : DEFAULT_RES_ID;
	mainRole = std::dynamic_pointer_cast<MainRole>(the<ObjMgr>().create(ObjType::eMainRole, resId));
	mainRole->mTpltID = looks.id;
	mainRole->mCareer = player.get_career();
	mainRole->mGender = player.get_gender();
	mainRole->mLvl = player.get_lv();
	mainRole->setName(player.get_name(), Color::GOLDEN);
	mainRole->setInstID(player.getRoleID());
	mainRole->setPosition(POSITION_BEFORE_FIRST_SCENE);
}

void Game::clearMainRole()
{
	if(mainRole)
		mainRole->removeSelf();
	mainRole = nullptr;
}

void Game::mainRoleChangeBody(std::shared_ptr<MainRole> newBody, std::optional<double> seconds)
{
	if(!mainRole)
		return ccwarn("Game.mainRoleChangeBody: no main role yet");
	if(nextBody)
		return ccwarn("Game.mainRoleChangeBody: pending not handled");
	nextBody = {std::move(newBody), seconds};
	if(!mainRole->scene())
		applyPendingBodyChanges();
}

void Game::otherRoleChangeBody(Obj &last, std::shared_ptr<Obj> newBody)
{
	nextOtherBodies.emplace_back(last.getInstID(), std::move(newBody));
}

// Called after all objects have acted. Changes the body of at most one other player per frame.
void Game::applyPendingBodyChanges()
{
	const auto next = std::exchange(nextBody, std::nullopt);
	if(next && !mainRole->isPlayingVictoryPose())
		changeHeroBody(*next);
	if(!nextOtherBodies.empty())
		changeBodyOfOtherRole();
}

void Game::changeBodyOfOtherRole()
{
	const auto [id, newBody] = std::move(nextOtherBodies.front());
	nextOtherBodies.pop_front();
	auto &scene = the<Scene>();
	Obj *oldBody = scene.findObj(id);
	if(!oldBody)
		return;
	newBody->setPosition(oldBody->position());
	scene.objLeaveScene(*oldBody);
	scene.objJoinScene(newBody);
}

void Game::changeHeroBody(const NextBody &next)
{
	auto &scene = the<Scene>();
	MainRole &newBody = *next.body;
	const Vec2 position = mainRole->position();
	const bool isInScene = mainRole->scene();
	const bool fightsAutomatically = mainRole->isAIActive();

	mainRole->unlistenJoystick();
	newBody.subArea = mainRole->subArea; // obstacles divide the area, and the new body has to stay in the same part
	// Stories block the joystick, and one may have begun or ended since the hero last had this body.
	newBody.mIgnoreJs = mainRole->mIgnoreJs;
	if(isInScene)
		scene.objLeaveScene(*mainRole);

	mainRole = next.body;
	mainRole->turnRight();
	mainRole->setPosition(position);
	mainRole->clearAtkInput();
	mainRole->buffs.isDisplayOutdated = true; // the HUD still shows the buffs of the old body
	if(isInScene) {
		scene.objJoinScene(mainRole);
		if(!mainRole->isBodyChanged())
			dress(*mainRole, getHeroEquipment()); // the figure has lost its equipment when it left the scene
		mainRole->interruptAndStand(); // the body may still have an act from its last use
		if(fightsAutomatically)
			mainRole->AIStart();
		else
			mainRole->AIStop();
	}

	const bool startsTimer = next.seconds && !the<StoryMgr>().isPlayingStory();
	the<Huds>().mainRoleChangeBody(next.seconds, startsTimer, [] {
		MainRole *hero = the<Game>().getMainRole();
		if(hero->attr.hp > 0) // a dead hero keeps the body
			hero->unchangeBody();
	});
}

Vec2 Game::getScreenPosition(const Obj &obj) const
{
	return obj.parent() ? obj.parent()->localToWorld(obj.position()) : Vec2{};
}

void Game::calcBattleControlledByRemoteFlag(int64_t scene)
{
	if(the<GameCfg>().serverMode)
		return;

	const SceneRow *row = the<SceneCfg>().get(scene);
	const int type = row ? row->sceneType : 0;
	auto &authority = the<Scene>().authority;
	if(type == SceneType::stTown)
		authority = std::make_shared<OnlineAuthority>();
	else if(sceneKind(type).serverDecides && !the<SceneFeatures>().getFeature(type).isBattleDecidedByClient())
		authority = std::make_shared<RemoteAuthority>();
	else
		authority = std::make_shared<BattleAuthority>();
}

bool Game::isBattleControlledByRemote() const
{
	return !the<Scene>().authority->isBattleDecidedHere();
}

void Game::pause()
{
	if(getPauseState())
		return;
	if(!the<Scene>().areas.current)
		return ccwarn("can not get scene %d", sceneId);
	the<Scene>().paused = true;
	the<GameClock>().appTimerPause();
	for(Obj *obj : the<Scene>().getObjs())
		obj->pauseAnimation();
	if(gameLayer)
		pausedLayers.takeLayersFrom(*gameLayer);
}

void Game::resume()
{
	if(!getPauseState())
		return;
	if(gameLayer)
		pausedLayers.returnLayersTo(*gameLayer);
	the<Scene>().paused = false;
	the<GameClock>().appTimerResume();
	for(Obj *obj : the<Scene>().getObjs())
		obj->resumeAnimation();
}

bool Game::getPauseState() const
{
	return the<Scene>().paused;
}

void Game::slowDown(double seconds, double scale)
{
	slowMotion = the<Theatre>().scaleTime(scale);
	slowMotionEnd = the<Timers>().every(seconds * scale, [this](double) { slowDownEnd(); });
}

void Game::slowDownEnd()
{
	slowMotionEnd.stop();
	slowMotion = nullptr;
}
