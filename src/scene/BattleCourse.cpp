#include "scene/BattleCourse.h"
#include "app/GameMgr.h"
#include "battle/BattleAuthority.h"
#include "config/GameCfg.h"
#include "config/tables/SceneCfg.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "core/Scheduler.h"
#include "features/dungeon/DungeonController.h"
#include "features/guide/GuideManager.h"
#include "features/qte/QTEController.h"
#include "features/role/RoleController.h"
#include "features/story/StoryMgr.h"
#include "hud/BattleCues.h"
#include "hud/FightingUI.h"
#include "hud/HudTimers.h"
#include "hud/Huds.h"
#include "scene/Bout.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "scene/SceneKind.h"
#include "scene/actors/Allies.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Portal.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapLayer.h"
#include "scene/map/MapView.h"
#include "ui/Screens.h"
#include <utility>

namespace {
constexpr int FINAL_KILL_EFFECT_ID = 158; // fills the screen
constexpr int TUTORIAL_BOSS_ID = 42990204;
constexpr bool MORE_WAVES = true, NO_MORE_WAVES = false; // for `allMonstersCleared`
constexpr double POSE_DELAY_SECONDS = 0.5; // between the hero getting his own body back and his victory pose

// Stops the time limit of the barrier (campaign level) or tower floor. It must not cause a defeat once the battle is
// decided.
void stopTimeLimits()
{
	for(auto limit : {TimerType::eDungeon, TimerType::eTower})
		the<HudTimers>().clearTimer(limit);
}
}

BattleCourse::BattleCourse() = default;
BattleCourse::~BattleCourse() = default;

void BattleCourse::start()
{
	if(!enterSceneSubscription.isActive())
		enterSceneSubscription = the<Event>().Register(ON_ENTER_SCENE, [this](int64_t) { onSceneEntered(); });
}

void BattleCourse::onSceneEntered()
{
	pendingNextDungeon = false;
	if(the<Game>().isTown())
		return;
	if(the<Game>().isBattleControlledByRemote() || the<Game>().getSceneType() == SceneType::stPVP)
		the<SceneController>().sendEnterSceneDone();

	const bool isAreaCleared = clearedBeforeEntry;
	clearedBeforeEntry = false;
	if(isAreaCleared)
		readyToNextArea();
}

void BattleCourse::onSceneLeft()
{
	stopTimer(TimerType::eAreaPassTime);
	stopTimer(TimerType::eMonWave);
	clearedBeforeEntry = false;
	resetStage();
}

void BattleCourse::resetStage()
{
	hideGoGo();
	setStage(Stage::fight);
	pendingNextAreaX.reset();
	areasCleared = 0;
}

void BattleCourse::resetForBattle()
{
	resetStage(); // must come before the first area begins, since that area may be over at once
	pendingNextDungeon = false;
	passed = false;
	failed = false;
	playsWaveStory = false;
	emptyAreaEndX.reset();

	// The fight may have been decided while the scene was loading.
	const Bout *fight = the<SceneFeatures>().getCurrentBout<Bout>();
	if(fight && fight->isFightOver())
		alreadyPassed();
}

void BattleCourse::startFight(int loopId)
{
	if(loopId > 0)
		return the<MapView>().prepareLoopMap(loopId, true);
	onAreaEntered();
	the<MapLayer>().readyAll();
	skipAreaWithoutMonsters();
}

// ---------------------------------------------------------------- waves

// An area with a portal for escorted NPCs ends when they escape, not when all monsters are dead.
bool BattleCourse::isAreaWonByNpcEscape() const
{
	const auto portals = the<Scene>().getAreaObjsByType(ObjType::ePortal);
	if(portals.empty())
		return false;
	const auto &portal = static_cast<const Portal &>(*portals.front());
	return portal.getPortalType() == PortalType::eNPCEscapePortal && portal.getNPCEscapeAndWin();
}

// Whether the hero is on a loop map, where he runs on the spot, or is about to enter one. The area's fight only begins
// after the loop map, so earlier kills don't clear the area.
bool BattleCourse::isLoopMapPendingOrRunning() const
{
	const auto &view = the<MapView>();
	if(view.isLoopMapPending())
		return true;
	return view.getMapMode() == MapMode::eInfinite && !view.isLoopMapEnd();
}

void BattleCourse::killMonster()
{
	if(stage != Stage::fight || pendingNextDungeon || playsWaveStory || isLoopMapPendingOrRunning())
		return;

	const int monstersLeft = the<Scene>().areaMonsterNum();
	cclog("mons remain:%d", monstersLeft);
	if(monstersLeft > 0)
		return;

	the<Event>().Trigger(ON_KILL_ONE_WAVE_MONS);
	stopTimer(TimerType::eAreaPassTime);
	if(!isAreaWonByNpcEscape())
		allMonstersCleared(MORE_WAVES);
}

// The current wave is over. A story may play before the next one, unless waves come by a timer.
void BattleCourse::allMonstersCleared(bool moreWaves)
{
	if(failed)
		return;

	auto &map = the<MapLayer>();
	const bool isHost = the<GameCfg>().serverMode; // a battle host plays no stories
	if(isHost && moreWaves && map.checkNextWaveInCurArea())
		return;
	if(!isHost && moreWaves && !passed) {
		if(!map.hasMonWaveTimer())
			return playWaveStory();
		if(map.moreWavesInCurArea())
			return;
	}

	endArea();
}

void BattleCourse::endArea()
{
	auto &scene = the<Scene>();
	const MainRole *hero = the<Game>().getMainRole();
	scene.clearAllReviveMons(hero ? hero->position().x : scene.visibleRect.x);

	if(the<GameCfg>().serverMode)
		return scene.authority->onAreaCleared(); // the battle host then waits until a client requests the next area
	if(!scene.authority->isBattleDecidedHere() && sceneKind(the<Game>().getSceneType()).serverClearsAreas)
		return cclog("client is controlled by server");

	readyToNextArea();
	scene.authority->onAreaCleared();
}

void BattleCourse::playWaveStory()
{
	playsWaveStory = true;
	const auto onStoryEnded = [this] {
		playsWaveStory = false;
		if(!the<MapLayer>().checkNextWaveInCurArea())
			allMonstersCleared(NO_MORE_WAVES);
	};

	const auto &map = the<MapLayer>();
	const StoryMoment moment{StoryMoment::waveCleared, map.getCurAreaIndex(), map.get_cur_monster_wave()};
	the<StoryMgr>().playStory(the<Game>().getSceneID(), moment, the<SceneEntry>().whileInScene(onStoryEnded));
}

// The time limit of the area is over, so its remaining monsters no longer count. If waves come by a timer, the next one
// comes now.
void BattleCourse::areaPassTimesUp()
{
	cclog("Game.areaPassTimesUp called");
	the<Scene>().freezeAllMons();
	stopTimer(TimerType::eAreaPassTime);
	stopTimer(TimerType::eMonWave);

	if(isAreaWonByNpcEscape())
		return;
	if(the<MapLayer>().hasMonWaveTimer() && the<MapLayer>().moreWavesInCurArea())
		return monWaveTimer();
	allMonstersCleared(MORE_WAVES);
}

void BattleCourse::monWaveTimer()
{
	cclog("monWaveTimer");
	auto &map = the<MapLayer>();
	map.checkNextWaveInCurArea();
	startMonWaveTimer(map.moreWavesInCurArea() ? map.getMonWaveTimer() : 0);
}

void BattleCourse::startAreaPassTimer(double seconds)
{
	startTimer(TimerType::eAreaPassTime, seconds, &BattleCourse::areaPassTimesUp);
	the<HudTimers>().startAreaPassTimer(seconds, {});
}

void BattleCourse::startMonWaveTimer(double seconds)
{
	startTimer(TimerType::eMonWave, seconds, &BattleCourse::monWaveTimer);
	the<HudTimers>().startMonWaveTimer(seconds, {});
}

void BattleCourse::startTimer(TimerType::Value type, double seconds, void (BattleCourse::*onTimeUp)())
{
	stopTimer(type);
	if(seconds <= 0)
		return;
	const int startNumber = timers[type];
	the<Scene>().callLater(seconds, [this, type, onTimeUp, startNumber] {
		if(timers[type] == startNumber)
			(this->*onTimeUp)();
	});
}

void BattleCourse::stopTimer(TimerType::Value type)
{
	timers[type]++;
	the<HudTimers>().clearTimer(type);
}

// ---------------------------------------------------------------- the last hit

void BattleCourse::lastHitOnMonster(Monster &monster)
{
	const int monsterId = monster.mTpltID;
	if(monsterId == TUTORIAL_BOSS_ID) {
		auto &player = the<RoleController>();
		player.log_event(LogEventType::eKillMorvath, true);
		if(player.get_lv() == 1)
			player.raiseLevelBeforeServer(2);
	}

	auto &quickTimeEvents = the<QTEController>();
	// Other monsters may die during the finishing move on a boss. Their deaths are ignored here, because the end of the
	// move checks whether the area is won. The only exception is a monster whose death alone wins the area.
	if(quickTimeEvents.isFinishingMoveActive() && !the<MapLayer>().checkOneForAllInCurArea(monsterId))
		return;

	const bool isDecided = passed || failed; // if so, no finishing move plays, even if poison kills a boss
	const auto onMoveEnded = the<SceneEntry>().whileInScene([this, monsterId] { checkAreaWonByKill(monsterId); });
	const bool playsFinishingMove = !isDecided && quickTimeEvents.checkQTEActive(monster, onMoveEnded);
	if(!playsFinishingMove)
		checkAreaWonByKill(monsterId);
}

void BattleCourse::checkAreaWonByKill(int monsterId)
{
	if(isLoopMapPendingOrRunning() || failed)
		return;

	const auto &map = the<MapLayer>();
	constexpr bool ONLY_LIVING = true;
	const auto livingMonsters = the<Scene>().getAreaMonsters(ONLY_LIVING);
	const bool isAreaEmpty = livingMonsters.empty();
	const bool isLastWave = !map.moreWavesInCurArea();
	const bool winsBattleAlone = map.checkOneForAllInCurArea(monsterId);
	if(winsBattleAlone)
		for(Monster *monster : livingMonsters)
			monster->forceDeath();

	const bool isLastKillOfMap = isAreaEmpty && isLastWave && !map.getNextArea();
	const bool isLastKillOfBattle =
		isLastKillOfMap && the<SceneFeatures>().getCurrentFeature().isLastMap() && !isAreaWonByNpcEscape();
	if(winsBattleAlone || isLastKillOfBattle)
		onWonByLastHit();
	if(isLastKillOfMap && the<Game>().getSceneType() == SceneType::stTower) {
		the<Huds>().setDisableButtons(true);
		the<HudTimers>().clearTimer(TimerType::eTower); // the player has won in time
	}
	if(isLastWave && (winsBattleAlone || isAreaEmpty))
		onAreaMonstersKilled();
}

void BattleCourse::onWonByLastHit()
{
	showFullScreenUIEffect(FINAL_KILL_EFFECT_ID);
	alreadyPassed();
	the<Game>().slowDown();
}

void BattleCourse::onAreaMonstersKilled()
{
	constexpr bool ONLY_REVIVED = true;
	the<Scene>().freezeAllMons(ONLY_REVIVED);
	if(sceneRowId(the<Game>().getSceneID()) == CREATE_ROLE_DUNGEON_ID && !firstAreaLogged) {
		firstAreaLogged = true;
		the<RoleController>().log_event(LogEventType::eKillFirstAreaMonsters, true);
	}
}

// ---------------------------------------------------------------- areas

// MapView updates `hold` each frame, before the objects act. It is also changed here for objects that act later in the
// same frame.
void BattleCourse::setStage(Stage newStage)
{
	using enum Areas::Hold;
	stage = newStage;
	auto &hold = the<Scene>().areas.hold;
	if(hold != afterLoop)
		hold = stage == Stage::fight ? area : onTheWay;
}

void BattleCourse::readyToNextArea()
{
	if(stage == Stage::fight)
		setStage(Stage::cleared);
}

void BattleCourse::onAreaClearedByServer()
{
	if(the<SceneEntry>().isEnterSceneCompleted())
		readyToNextArea();
	else
		clearedBeforeEntry = true;
}

void BattleCourse::goToNextAreaIfReady()
{
	const Monitored here("BattleCourse::advance");
	if(failed)
		return;
	if(stage == Stage::cleared && !the<StoryMgr>().isPlayingStory())
		nextArea();

	const MainRole *hero = the<Game>().getMainRole();
	if(stage == Stage::walk && hero && hero->position().x > pendingNextAreaX)
		inNextArea();
}

void BattleCourse::nextArea()
{
	stage = Stage::story;
	the<DungeonController>().storeEvaluationPerArea();
	areasCleared++;
	the<StoryMgr>().playStory(the<Game>().getSceneID(), {StoryMoment::areaCleared, areasCleared},
							  the<SceneEntry>().whileInScene([this] { prepareNextArea(); }));
}

void BattleCourse::prepareNextArea()
{
	showGoGo();
	if(const auto nextBounds = the<MapLayer>().getNextArea()) {
		cclog("go to next area, pendingNextAreaX %d", nextBounds->x);
		pendingNextAreaX = nextBounds->x;
		stage = Stage::walk;
		return;
	}

	cclog("instance complete");
	if(the<MapLayer>().createDungeonPortal())
		setStage(Stage::fight); // the hero can now walk through the portal to the next map
	else
		nextDungeon();
}

void BattleCourse::inNextArea()
{
	if(!the<Scene>().authority->isBattleDecidedHere())
		the<SceneController>().sendRequestNextArea();
	the<SceneFeatures>().getCurrentFeature().onNextAreaEntered();
	setStage(Stage::fight);
	pendingNextAreaX.reset();
	hideGoGo();

	const int loopId = the<MapLayer>().goNextArea();
	cclog("in next area, goNextRes %d, curSceneType = %d", loopId, the<Game>().getSceneType());
	const bool wasLastArea = loopId < 0;
	if(wasLastArea)
		return the<DungeonController>().enterNextDungeon();
	if(loopId > 0)
		return the<MapView>().prepareLoopMap(loopId);

	const bool isTutorial = sceneRowId(the<Game>().getSceneID()) == CREATE_ROLE_DUNGEON_ID;
	if(isTutorial && the<MapLayer>().getCurAreaIndex() == 2) {
		if(FightingUI *hud = the<Huds>().get<FightingUI>())
			hud->updateSkillButtons(); // the tutorial has hidden the skill buttons so far
		the<GuideManager>().showGuide(GuideId::GUIDE_SKILL_ATTACK);
	}
	onAreaEntered();
	skipAreaWithoutMonsters();
}

// Ends an area without monsters. Otherwise the barrier (campaign level) would never end. An area can be empty because
// its monsters are missing in the tables.
void BattleCourse::skipAreaWithoutMonsters()
{
	if(the<Game>().getSceneType() != SceneType::stCopy || emptyAreaEndX || the<Scene>().areaMonsterNum() > 0)
		return;
	ccwarn("skipping area %d of scene %d, which has no monsters", the<MapLayer>().getCurAreaIndex(),
		   the<Game>().getSceneID());
	killMonster();
}

void BattleCourse::onAreaEntered()
{
	the<DungeonController>().save_dungeon_check_point();
	const auto &area = the<Scene>().areas.current;
	const MainRole *hero = the<Game>().getMainRole();
	if(!area || !hero)
		return;
	hero->followers->updateFollowersActArea(*area);
	updateEmptyAreaEnd();
}

void BattleCourse::updateEmptyAreaEnd()
{
	const auto &area = the<Scene>().areas.current;
	const std::optional<float> distance = the<MapLayer>().check_empty_area();
	emptyAreaEndX.reset();
	if(area && distance)
		emptyAreaEndX = area->x + *distance;
}

void BattleCourse::checkEmptyAreaCrossed()
{
	const MainRole *hero = the<Game>().getMainRole();
	if(!emptyAreaEndX || !hero || hero->position().x < *emptyAreaEndX)
		return;

	emptyAreaEndX.reset();
	if(sceneRowId(the<Game>().getSceneID()) == CREATE_ROLE_DUNGEON_ID)
		the<RoleController>().log_event(LogEventType::eFinishMovetoEmptyArea, true);
	readyToNextArea();
}

void BattleCourse::nextDungeon()
{
	if(failed) // a portal or a story may call this when the hero is already on his way home
		return;
	cclog("Game.nextDungeon() >>");
	hideGoGo();
	onSceneLeft();
	pendingNextDungeon = true;

	if(the<Scene>().authority->isBattleDecidedHere())
		the<SceneFeatures>().getCurrentFeature().onLastAreaCleared();
	else
		the<SceneController>().sendRequestNextDungeon();
}

// ---------------------------------------------------------------- result

void BattleCourse::alreadyPassed()
{
	passed = true;
	stopTimeLimits();
	if(MainRole *hero = the<Game>().getMainRole())
		hero->invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	the<Huds>().setDisableButtons(true);
}

void BattleCourse::mainRoleDeath()
{
	FightingUI::setAutofightMarkVisible(false);
	if(passed || failed)
		return;
	the<SceneFeatures>().getCurrentFeature().onHeroDied();
	if(sceneKind(the<Game>().getSceneType()).ownDefeat)
		return;
	alreadyFailed(); // otherwise the battle could still be won if poison kills the last enemy
	showDefeat();
}

void BattleCourse::showDefeat()
{
	stopTimer(TimerType::eAreaPassTime);
	stopTimer(TimerType::eMonWave);
	stopTimeLimits();
	the<Huds>().setDisableButtons(true); // also closes the question whether the player wants to leave
	if(!the<Screens>().showIfRegistered("DungeonFailUI"))
		the<DungeonController>().leaveDungeon();
}

void BattleCourse::loseBattle()
{
	stopAutoFight();
	alreadyFailed();
	showDefeat();
}

void BattleCourse::NPCEscape(bool winsBattle, Obj *npc)
{
	if(npc && the<DungeonController>().isLastDungeon())
		removeEscapeNPC(*npc);
	if(!winsBattle)
		return;
	alreadyPassed();
	allMonstersCleared(MORE_WAVES);
}

void BattleCourse::stopAutoFight()
{
	FightingUI::setAutofightMarkVisible(false);
	MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return;
	hero->brain->stop();
	hero->getOriginalBody().brain->stop(); // otherwise the hero would fight on once he gets his own body back
	hero->followers->stopAI();
}

// The battle counts as failed, so that nothing else can decide it until the server lets the hero leave.
void BattleCourse::returnToTown()
{
	stopAutoFight();
	alreadyFailed();
	stopTimeLimits();
	if(MainRole *hero = the<Game>().getMainRole())
		hero->riding.offMount();
	the<GameMgr>().returnToMainScene();
}

void BattleCourse::victory(Call onPoseEnded)
{
	alreadyPassed(); // not called yet if the battle has ended without a last hit
	stopAutoFight();
	MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return onPoseEnded();
	if(!hero->isBodyChanged())
		return hero->victory(std::move(onPoseEnded));

	hero->unchangeBody();
	const auto playPose = [onPoseEnded = std::move(onPoseEnded)] { the<Game>().getMainRole()->victory(onPoseEnded); };
	the<Scheduler>().delayCall(the<SceneEntry>().whileInScene(playPose), POSE_DELAY_SECONDS);
}
