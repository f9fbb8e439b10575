#include "scene/SceneEntry.h"
#include "battle/show/NamePlate.h"
#include "config/tables/SceneCfg.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "engine/Errors.h"
#include "engine/Frames.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/guide/GuideManager.h"
#include "features/skill/SkillController.h"
#include "features/story/StoryMgr.h"
#include "hud/BattleCues.h"
#include "hud/HudTimers.h"
#include "hud/Huds.h"
#include "scene/BattleCourse.h"
#include "scene/FigurePreloads.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
#include "scene/HeroEntry.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "scene/SceneKind.h"
#include "scene/TownArrival.h"
#include "scene/TutorialBattle.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapLayer.h"
#include "scene/map/MapView.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"
#include "ui/TipsManager.h"
#include "ui/UIMgr.h"
#include <utility>

namespace {
SceneFeature &currentMode()
{
	return the<SceneFeatures>().getCurrentFeature();
}

void playMusic(const SceneRow &row)
{
	if(row.sceneType != SceneType::stTown)
		the<SoundManager>().playMusic("sound/scene/dungeon.mp3");
	else if(row.music_path.empty())
		the<SoundManager>().playMusic("sound/scene/mainScene.mp3");
	else
		the<SoundManager>().playMusic("sound/scene/" + row.music_path);
}

// Takes away what the hero only has for one battle: his followers, an assistant and a weapon that he has picked up.
void endTemporaryHelp()
{
	if(const MainRole *hero = the<Game>().getMainRole())
		hero->followers->clearFollowers();
	the<HudTimers>().clearTimer(TimerType::eAssistDuration);
	the<SkillController>().clear_change_weapon(); // a weapon may be left from a fight with a lost connection
}

void prepareHeroForTown()
{
	MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return;
	hero->unchangeBody();
	hero = the<Game>().getMainRole(); // another object, if the hero had changed his body
	hero->brain->stop();
	hero->dropWeapon(); // otherwise the hero would keep the stance for that weapon
}

void startFight(int loopMapId)
{
	the<BattleCourse>().startFight(loopMapId);
	the<ScreenLock>().unlockScreen();
	for(auto timer : {TimerType::eDungeon, TimerType::eTower})
		the<HudTimers>().startTimer(timer);
}
}

bool SceneEntry::isInTown() const
{
	return isEnterSceneCompleted() && the<Game>().isTown();
}

bool SceneEntry::isInFight() const
{
	const Request &latestRequest = next ? *next : current;
	const SceneRow *row = the<SceneCfg>().get(latestRequest.scene);
	return row && row->sceneType != SceneType::stTown;
}

SceneEntry::Call SceneEntry::whileInScene(Call call) const
{
	return [this, call = std::move(call), entryNumber = entryCount] {
		if(entryNumber == entryCount)
			call();
	};
}

void SceneEntry::enterScene(int64_t scene, std::optional<Vec2> position, Call onLoaded)
{
	const Monitored here("SceneEntry::enterScene");
	const SceneRow *row = the<SceneCfg>().get(scene);
	if(!row)
		return ccerr("scene %d not found", scene);
	if(!the<Game>().getGameLayer())
		return ccerr("scene %d can't be entered before the game has started", scene);

	cclog("enterScene %d", scene);
	if(phase == Phase::loading)
		return queueSceneRequest({scene, position, std::move(onLoaded)});
	phase = Phase::leaving;
	entryCount++;
	current = {scene, position, std::move(onLoaded)};

	if(!the<SceneFeatures>().getFeature(row->sceneType).continuesPreviousMap())
		endTemporaryHelp();
	closeScreens(*row);
	leaveScene(the<Game>().getSceneID(), scene);

	playMusic(*row);
	the<Game>().setSceneID(scene);
	the<Scene>().onGuard = row->sceneType == SceneType::stCopy; // must be set before other characters join
	phase = Phase::loading;
	the<ScreenLock>().showPreloadUI([this] { loadScene(); });
}

void SceneEntry::queueSceneRequest(Request request)
{
	if(request.scene == current.scene)
		return; // a scene that is waiting in `next` is still entered afterwards
	ccerr("Game.enterScene called in loading, sceneId new %d, old %d", request.scene, current.scene);
	next = std::move(request);
}

// ---------------------------------------------------------------- leaving the old scene

void SceneEntry::closeScreens(const SceneRow &newScene)
{
	the<UIMgr>().closeAllDlg();
	hideAlert();
	the<TipsManager>().hideTips();

	// Between town and battle, the HUD changes. Touches that began on the old one must not press its buttons any more.
	const bool isNewSceneTown = newScene.sceneType == SceneType::stTown;
	if(the<Game>().isTown() != isNewSceneTown)
		the<TouchDispatcher>().cancelAllTouches();
}

void SceneEntry::leaveScene(int64_t oldScene, int64_t newScene)
{
	the<GameSpeed>().resume(); // a question that the player hasn't answered may have paused the game
	the<BattleCourse>().onSceneLeft();
	the<StoryMgr>().leaveScene();
	the<GuideManager>().leaveScene();
	the<Scene>().clear();
	the<Scene>().areas.current.reset();

	if(Node *effects = the<Game>().layer(LayerOrder::eEffectLayer))
		effects->removeChildren();
	if(Node *objects = the<Game>().layer(LayerOrder::eObjLayer))
		objects->setVisible(true); // result screens hide this layer

	the<MapLayer>().clearObjs();
	the<ScreenLock>().unlockScreen();
	if(newScene != oldScene)
		the<MapLayer>().clearTiledMap();
	the<ObjMgr>().clearPreload();
}

// ---------------------------------------------------------------- loading the new scene

void SceneEntry::loadScene()
{
	the<Frames>().freeUnusedPictures(); // drops the pictures of the old scene
	if(the<Game>().isTown()) {
		prepareHeroForTown();
		the<SceneFeatures>().onReturnedToTown();
	}

	callSafely([&] { the<MapLayer>().changeTiledMap(the<SceneCfg>().get(current.scene)->sceneId); });
	if(MainRole *hero = the<Game>().getMainRole()) {
		if(current.heroPosition)
			hero->setPosition(*current.heroPosition);
		hero->nameNode().setOffsetAndVisibility(0, true); // in town, names may have been moved to make room for others
	}

	the<MapView>().cancelPendingLoopMap();
	callSafely(requestFigurePreloads);
	the<ObjMgr>().startPreload([this] { onPreloaded(); });
}

void SceneEntry::onPreloaded()
{
	callSafely([] {
		the<MapLayer>().addSceneElement();
		the<MapView>().addBoatProps();
	});
	phase = Phase::story; // from here on, enterScene no longer puts requests into `next`
	if(next) {
		auto request = *std::exchange(next, {});
		return enterScene(request.scene, request.heroPosition, std::move(request.onLoaded));
	}

	callSafely(current.onLoaded);
	the<MapView>().jumpCameraToHero();

	const auto onStoryEnded = [this] {
		realEnterScene();
		the<Event>().Trigger(ON_ENTER_SCENE, current.scene);
		currentMode().onHeroEntered();
	};
	auto &story = the<StoryMgr>();
	story.setEnterScenePosition(current.heroPosition);
	story.playStory(current.scene, {StoryMoment::beforeFight}, whileInScene(onStoryEnded));
	// Moves the camera before the first frame is drawn, since it is still where the last scene ended.
	the<MapView>().update(0);
}

// ---------------------------------------------------------------- the hero enters

void SceneEntry::realEnterScene()
{
	cclog("real enterScene %d", current.scene);
	const SceneRow &row = *the<SceneCfg>().get(current.scene);
	MainRole *hero = the<Game>().getMainRole();
	if(hero) {
		const Vec2 usualPosition{float(row.bornX), float(row.bornY)};
		resetHeroForScene(*hero, the<StoryMgr>().getEnterScenePosition().value_or(usualPosition));
	}
	the<MapLayer>().addSceneElementLate();

	int loopMapId = MapLayer::NO_LOOP;
	if(hero) {
		loopMapId = the<MapLayer>().mainRoleIn(*hero);
		if(!sceneKind(row.sceneType).heroWatches)
			addHeroToScene(*hero);
	}

	const bool isTown = the<Game>().isTown();
	if(isTown) {
		the<Huds>().townMode();
		the<MapLayer>().waves.updateNonMonObjsSubAreas();
	} else
		enterBattle(loopMapId);

	// Drops pictures that were only shown during loading.
	the<Theatre>().callInNextTick([] { the<Frames>().freeUnusedSinglePictures(); });
	phase = Phase::entered;
	if(isTown)
		onTownEntered(std::exchange(isFirstTown, false));
}

void SceneEntry::enterBattle(int loopMapId)
{
	the<Huds>().battleMode(current.scene, currentMode().getTimeLimit());
	the<BattleCourse>().resetForBattle();

	const bool showsSign = sceneKind(the<Game>().getSceneType()).signAtOnce && currentMode().showsReadySign();
	if(showsSign) {
		the<ScreenLock>().lockScreen();
		showReadyFight(whileInScene([loopMapId] {
			startFight(loopMapId);
			the<GuideManager>().onFightStarted();
		}));
	} else
		startFight(loopMapId);

	the<TutorialBattle>().onBattleEntered();
}
