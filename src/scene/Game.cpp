#include "scene/Game.h"
#include "app/GameMgr.h"
#include "app/phone/PhoneGamepad.h"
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
#include "hud/Huds.h"
#include "hud/ObjTouch.h"
#include "scene/Authorities.h"
#include "scene/BattleCourse.h"
#include "scene/BattleReferee.h"
#include "scene/BodyChanges.h"
#include "scene/GameSpeed.h"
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
int findSceneType(int64_t scene)
{
	const SceneRow *row = the<SceneCfg>().get(scene);
	return row ? row->sceneType : 0;
}
}

Game::Game() = default;
Game::~Game() = default;

void Game::start(Stage &stage)
{
	the<GameSpeed>().resume();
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
	the<PhoneGamepad>().poll();

	int stepCount = 1;
	if(sceneKind(sceneType).splitsLongFrames)
		stepCount = std::max(1.0, std::ceil(dt / MAX_STEP - TOLERANCE));
	if(stepCount == 1)
		return update(dt);

	// The clock has already advanced by the whole frame. It is set back first, so that it is right in each step.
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
	sortObjects();
	the<Huds>().updateView(dt);
	the<BodyChanges>().apply();
	the<EffectMgr>().update(*layer(LayerOrder::eEffectLayer));
	the<BattleCourse>().checkEmptyAreaCrossed();
}

void Game::sortObjects()
{
	constexpr double INTERVAL_SECONDS = 0.2;
	const double now = the<GameClock>().timeSinceAppStart();
	if(now - lastSortTime <= INTERVAL_SECONDS)
		return;
	lastSortTime = now;

	auto &scene = the<Scene>();
	// On loop maps, objects appear outside of the area and have to be sorted as well.
	const bool includesObjectsOutside = the<MapView>().getMapMode() == MapMode::eInfinite;
	show->sortObjectsByDepth(scene, includesObjectsOutside);
	if(isTown())
		separateOverlappingNames(scene);
}

Node *Game::layer(int depth) const
{
	const Node *pauseLayer = the<GameSpeed>().getPauseLayer();
	const Node *layersParent = pauseLayer ? pauseLayer : gameLayer;
	return layersParent ? layersParent->findChild(depth) : nullptr;
}

Vec2 Game::getScreenPosition(const Obj &obj) const
{
	return obj.parent() ? obj.parent()->localToWorld(obj.position()) : Vec2{};
}

void Game::setSceneID(int64_t id)
{
	sceneId = id;
	sceneType = findSceneType(id);
}

// Gives the<Scene>() a new BattleAuthority: either the server or this client decides the battles in the scene that the
// player is about to enter.
void Game::calcBattleControlledByRemoteFlag(int64_t scene)
{
	if(the<GameCfg>().serverMode)
		return; // a battle host has its own authority
	the<Scene>().authority = createAuthority(findSceneType(scene));
}

bool Game::isBattleControlledByRemote() const
{
	return !the<Scene>().authority->isBattleDecidedHere();
}

// ---------------------------------------------------------------- the hero

// Called at each start of the game. After a new login, the hero still exists and is only reset.
void Game::createMainRole()
{
	if(the<GameCfg>().serverMode)
		return; // a battle host has no player
	if(mainRole)
		return resetMainRole();

	constexpr int DEFAULT_RES_ID = 3;
	constexpr Vec2 POSITION_BEFORE_FIRST_SCENE{300, 200};
	const auto &player = the<RoleController>();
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

void Game::resetMainRole()
{
	mainRole->brain->stop();
	mainRole->riding.offMount();
	mainRole->unchangeBody();
	the<BodyChanges>().apply(); // change the body now, since the next scene may begin before the next frame
	mainRole->assignSubArea({});
	// The player may have changed the name just before the connection was lost.
	mainRole->setName(the<RoleController>().get_name());
}

void Game::clearMainRole()
{
	if(mainRole)
		mainRole->removeSelf();
	mainRole = nullptr;
}

void Game::setMainRole(std::shared_ptr<MainRole> newBody)
{
	mainRole = std::move(newBody);
}
