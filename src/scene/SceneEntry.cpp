#include "scene/SceneEntry.h"
#include "battle/show/Marks.h"
#include "battle/show/NamePlate.h"
#include "config/GameCfg.h"
#include "config/tables/MountCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/SceneCfg.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "engine/Errors.h"
#include "engine/Frames.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/general/AssistGeneral.h"
#include "features/general/GeneralController.h"
#include "features/guide/GuideManager.h"
#include "features/role/RoleController.h"
#include "features/skill/SkillController.h"
#include "features/story/StoryMgr.h"
#include "hud/BattleCues.h"
#include "hud/HudTimers.h"
#include "hud/Huds.h"
#include "scene/BattleCourse.h"
#include "scene/Dress.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "scene/SceneKind.h"
#include "scene/TownArrival.h"
#include "scene/TutorialBattle.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Mount.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapLayer.h"
#include "scene/map/MapView.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"
#include "ui/TipsManager.h"
#include "ui/UIMgr.h"
#include <utility>

namespace {
// Preloads the hero's mount. Otherwise the hero would stand on the ground for a moment.
void requestMount(ObjMgr &preloads)
{
	if(const MountRow *mount = the<MountCfg>().getMountById(the<SceneController>().getHeroMountId()))
		preloads.requestArmCache(mount->res_id, 1);
}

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
}

bool SceneEntry::isInTown() const
{
	return completed && the<Game>().isTown();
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

// ---------------------------------------------------------------- leaving the old scene

void SceneEntry::enterScene(int64_t scene, std::optional<Vec2> position, Call onLoaded)
{
	const Monitored here("SceneEntry::enterScene");
	const SceneRow *row = the<SceneCfg>().get(scene);
	if(!row)
		return ccerr("scene %d not found", scene);
	if(!the<Game>().getGameLayer())
		return ccerr("scene %d can't be entered before the game has started", scene);

	cclog("enterScene %d", scene);
	completed = false;
	if(loading)
		return queueSceneRequest({scene, position, std::move(onLoaded)});
	entryCount++;
	current = {scene, position, std::move(onLoaded)};

	if(!the<SceneFeatures>().getFeature(row->sceneType).continuesPreviousMap()) {
		if(const MainRole *hero = the<Game>().getMainRole())
			hero->followers->clearFollowers();
		the<HudTimers>().clearTimer(TimerType::eAssistDuration);
		the<SkillController>().clear_change_weapon(); // a weapon may be left from a fight with a lost connection
	}

	the<UIMgr>().closeAllDlg();
	hideAlert();
	the<TipsManager>().hideTips();
	// Between town and battle, the HUD changes. Touches that began on the old one must not press its buttons any more.
	if(the<Game>().isTown() != (row->sceneType == SceneType::stTown))
		the<TouchDispatcher>().cancelAllTouches();

	leaveScene(scene);
	the<ObjMgr>().clearPreload();
	playMusic(*row);
	the<Game>().setSceneID(scene);
	the<Scene>().onGuard = row->sceneType == SceneType::stCopy; // must be set before other characters join
	loading = true;
	the<ScreenLock>().showPreloadUI([this] { loadScene(); });
}

void SceneEntry::queueSceneRequest(Request request)
{
	if(request.scene == current.scene)
		return;
	ccerr("Game.enterScene called in loading, sceneId new %d, old %d", request.scene, current.scene);
	next = std::move(request);
}

void SceneEntry::leaveScene(int64_t newScene)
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
	if(newScene != the<Game>().getSceneID())
		the<MapLayer>().clearTiledMap();
}

// ---------------------------------------------------------------- loading the new scene

void SceneEntry::loadScene()
{
	the<Frames>().freeUnusedPictures(); // drops the pictures of the old scene
	auto &game = the<Game>();
	MainRole *hero = game.getMainRole();
	if(game.isTown()) {
		if(hero) {
			hero->unchangeBody();
			hero = game.getMainRole(); // another object, if the hero had changed his body
			hero->brain->stop();
			hero->dropWeapon(); // otherwise the hero would keep the stance for that weapon
		}
		the<SceneFeatures>().onReturnedToTown();
	}

	callSafely([&] { the<MapLayer>().changeTiledMap(the<SceneCfg>().get(current.scene)->sceneId); });
	if(hero && current.heroPosition)
		hero->setPosition(*current.heroPosition);
	if(hero)
		hero->nameNode().setOffsetAndVisibility(0, true); // in town, names may have been moved to make room for others
	the<MapView>().cancelPendingLoopMap();
	callSafely([&] { preloadFigures(); });
	the<ObjMgr>().startPreload([this] { onPreloaded(); });
}

void SceneEntry::preloadFigures()
{
	constexpr int ATTACK_EFFECTS = 5; // of the hero; so many may be visible at the same time
	auto &preloads = the<ObjMgr>();
	const MainRole *hero = the<Game>().getMainRole();
	if(!the<Game>().isTown() && hero && hero->mRes.mAttackLightID > 0) {
		cclog("preload attackLightId of mainrole resource %d", hero->mResId);
		preloads.requestArmCache(hero->mRes.mAttackLightID, ATTACK_EFFECTS);
	}
	if(hero) {
		preloadEquipment(preloads, getHeroEquipment(), the<RoleController>().get_career());
		requestMount(preloads);
	}

	for(int resId : {MonDeathEffectId, SuperBodyEffectID})
		preloads.requestHitEffectPreload(resId);
	if(hero)
		for(int resId : hero->getSkillTargetEffectsResIdTbl())
			preloads.requestHitEffectPreload(resId);

	if(sceneKind(the<Game>().getSceneType()).readySign && currentMode().showsReadySign())
		preloads.requestArmCache(ReadyFightEffectId);
	if(const auto *general = the<GeneralController>().get_on_camp_general())
		preloadAssistGeneral(the<Game>().getSceneType(), *general, preloads);
	currentMode().preloadFighters(preloads);
}

void SceneEntry::onPreloaded()
{
	callSafely([] {
		the<MapLayer>().addSceneElement();
		the<MapView>().addBoatProps();
	});
	loading = false;
	if(next) {
		auto request = *std::exchange(next, {});
		return enterScene(request.scene, request.heroPosition, std::move(request.onLoaded));
	}

	callSafely(current.onLoaded);
	the<MapView>().jumpCameraToHero();

	const auto onStoryEnded = [this] {
		const int64_t scene = current.scene;
		realEnterScene(scene);
		the<Event>().Trigger(ON_ENTER_SCENE, scene);
		currentMode().onHeroEntered();
	};
	auto &story = the<StoryMgr>();
	story.setEnterScenePosition(current.heroPosition);
	story.playStory(current.scene, {StoryMoment::beforeFight}, whileInScene(onStoryEnded));
	// Moves the camera before the first frame is drawn, since it is still where the last scene ended.
	the<MapView>().update(0);
}

// ---------------------------------------------------------------- the hero enters

void SceneEntry::realEnterScene(int64_t scene)
{
	cclog("real enterScene %d", scene);
	const SceneRow &row = *the<SceneCfg>().get(scene);
	const SceneKind &kind = sceneKind(row.sceneType);
	MainRole *hero = the<Game>().getMainRole();
	if(hero) {
		resetHeroAttributes(*hero, kind);
		const Vec2 usualPosition{float(row.bornX), float(row.bornY)};
		placeHero(*hero, the<StoryMgr>().getEnterScenePosition().value_or(usualPosition));
	}
	the<MapLayer>().addSceneElementLate();

	int loopMapId = 0;
	if(hero) {
		loopMapId = the<MapLayer>().mainRoleIn(*hero);
		if(!kind.heroWatches)
			addHero(*hero);
	}

	const bool isTown = the<Game>().isTown();
	if(isTown)
		enterTown();
	else
		enterBattle(loopMapId);
	// Drops pictures that were only shown during loading.
	the<Theatre>().callInNextTick([] { the<Frames>().freeUnusedSinglePictures(); });
	completed = true;
	if(isTown)
		onTownEntered(std::exchange(firstTown, false));
}

// Resets the hero's values, except between the maps of a barrier (campaign level).
void SceneEntry::resetHeroAttributes(MainRole &hero, const SceneKind &kind)
{
	const bool hasValues = hero.attr.hpLim > 0; // false if the player reconnects during a barrier (campaign level)
	if(hasValues && (!kind.resetsHero || currentMode().keepsHeroAttributes()))
		return;

	hero.buffs.endAll();
	for(MainRole *body : {&hero, &hero.getOriginalBody()}) { // a story may have given the hero another body
		body->calcPlayerProp();
		body->attr.hpLim = body->attr.hpLim * kind.life;
		body->attr.hp = body->attr.hpLim;
	}
	currentMode().adjustHeroAttributes(hero);
	if(the<GameCfg>().sanity_mode() && the<Game>().getSceneType() == SceneType::stCopy)
		hero.brain->start();
}

void SceneEntry::placeHero(MainRole &hero, Vec2 position)
{
	hero.turnRight();
	hero.setPosition(position);
	hero.clearAtkInput();
	hero.mIgnoreJs = false; // may still be set from the last scene
	hero.mPendingPickItem = {};
	hero.mLastAtkMonInstID = {}; // the monsters of each map have the same range of ids
	hero.setCurrentFloatingHeight(0);
	hero.setVisible(true);
	hero.sayNode().hide();
	hero.sayNode().removeAllExtraChildren();
	hero.attachedData<Marks>().removeAndUnloadEffects();
	hero.invulnerable.clear();
}

void SceneEntry::addHero(MainRole &hero)
{
	if(!hero.isBodyChanged())
		dress(hero, getHeroEquipment());

	Mount *mount = hero.riding.mount();
	if(mount && !mount->scene()) {
		mount->setShaking(false);
		mount->setPosition(hero.position());
		the<Scene>().objJoinScene(std::static_pointer_cast<Obj>(mount->shared_from_this()));
	}
	the<Scene>().objJoinScene(std::static_pointer_cast<Obj>(hero.shared_from_this()));
	hero.interruptAndStand();
	if(the<Game>().isBattleControlledByRemote() && !hero.isBodyChanged())
		the<SceneController>().applyReportedHp(hero); // the hero may have lost life before he entered
	equipSacredWeapon(hero);
}

void SceneEntry::equipSacredWeapon(MainRole &hero)
{
	const auto weapons = sceneKind(the<Game>().getSceneType()).sacredWeapons;
	if(weapons == SceneKind::none)
		hero.getOriginalBody().clearSacredWeapon();
	else if(weapons == SceneKind::filled && !currentMode().keepsHeroAttributes())
		hero.getOriginalBody().initSacredWeapon();
}

void SceneEntry::enterTown()
{
	the<Huds>().townMode();
	the<MapLayer>().updateNonMonObjsSubAreas();
}

void SceneEntry::enterBattle(int loopMapId)
{
	const int64_t scene = current.scene;
	the<Huds>().battleMode(scene, currentMode().getTimeLimit());
	the<BattleCourse>().resetForBattle();

	const auto startFight = [loopMapId] {
		the<BattleCourse>().startFight(loopMapId);
		the<ScreenLock>().unlockScreen();
		for(auto timer : {TimerType::eDungeon, TimerType::eTower})
			the<HudTimers>().startTimer(timer);
	};
	const bool showsSign = sceneKind(the<Game>().getSceneType()).signAtOnce && currentMode().showsReadySign();
	if(showsSign) {
		the<ScreenLock>().lockScreen();
		showReadyFight(whileInScene([startFight] {
			startFight();
			the<GuideManager>().onFightStarted();
		}));
	} else
		startFight();

	the<TutorialBattle>().onBattleEntered();
}
