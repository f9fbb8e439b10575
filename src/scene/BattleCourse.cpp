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
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Portal.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapLayer.h"
#include "scene/map/MapView.h"
#include "ui/Screens.h"
#include <utility>

namespace {
constexpr int FINAL_KILL = 158; // id of a full-screen effect
constexpr int TUTORIAL_BOSS = 42990204; // monster id
constexpr double BACK_IN_HIS_BODY = 0.5; // seconds from getting his own body back to the victory pose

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
	if(!entry.isActive())
		entry = the<Event>().Register(ON_ENTER_SCENE, [this](int64_t) { entered(); });
}

void BattleCourse::entered()
{
	pendingNextDungeon = false;
	if(the<Game>().isTown())
		return;
	if(the<Game>().isBattleControlledByRemote() || the<Game>().getSceneType() == SceneType::stPVP)
		the<SceneController>().sendEnterSceneDone();
	if(std::exchange(clearedBefore, false))
		readyToNextArea();
}

void BattleCourse::leave()
{
	stopTimer(TimerType::eAreaPassTime);
	stopTimer(TimerType::eMonWave);
	clearedBefore = false;
	fromTheStart();
}

void BattleCourse::fromTheStart()
{
	hideGoGo();
	go(Stage::fight);
	pendingNextAreaX.reset();
	areasCleared = 0;
}

void BattleCourse::begin()
{
	fromTheStart(); // must come before the first area begins, since that area may be over at once
	pendingNextDungeon = passed = failed = betweenWaves = false;
	emptyUntil.reset();
	// The fight may have been decided while the scene was loading.
	if(const Bout *fight = the<SceneFeatures>().current<Bout>(); fight && fight->isSettled())
		alreadyPassed();
}

void BattleCourse::startFight(int loop)
{
	if(loop > 0)
		return the<MapView>().awaitLoop(loop, true);
	areaEntered();
	the<MapLayer>().readyAll();
	passDesertedArea();
}

// ---------------------------------------------------------------- waves

// An area with a portal for escorted NPCs ends when they escape, not when all monsters are dead.
bool BattleCourse::portalDecides() const
{
	const auto portals = the<Scene>().getAreaObjsByType(ObjType::ePortal);
	const auto *first = portals.empty() ? nullptr : static_cast<Portal *>(portals.front());
	return first && first->getPortalType() == PortalType::eNPCEscapePortal && first->getNPCEscapeAndWin();
}

// Kills on a loop map don't count: the fight for the area follows after the loop.
bool BattleCourse::runs() const
{
	const auto &view = the<MapView>();
	return view.awaitsLoop() || (view.getMapMode() == MapMode::eInfinite && !view.isLoopMapEnd());
}

void BattleCourse::killMonster()
{
	if(stage != Stage::fight || pendingNextDungeon || betweenWaves || runs())
		return;
	const int remain = the<Scene>().areaMonsterNum();
	cclog("mons remain:%d", remain);
	if(remain > 0)
		return;
	the<Event>().Trigger(ON_KILL_ONE_WAVE_MONS);
	stopTimer(TimerType::eAreaPassTime);
	if(!portalDecides())
		allMonstersCleared(true);
}

// The current wave is over. A story may play before the next one, unless waves come by a timer.
void BattleCourse::allMonstersCleared(bool moreWaves)
{
	if(failed)
		return;
	const auto &map = the<MapLayer>();
	if(the<GameCfg>().serverMode && moreWaves && the<MapLayer>().checkNextWaveInCurArea())
		return;
	if(!the<GameCfg>().serverMode && !passed && moreWaves) {
		if(!map.hasMonWaveTimer())
			return waveStory();
		if(map.moreWavesInCurArea())
			return;
	}
	auto &scene = the<Scene>();
	const MainRole *hero = the<Game>().getMainRole();
	scene.clearAllReviveMons(hero ? hero->position().x : scene.sight.x);
	if(the<GameCfg>().serverMode)
		return scene.authority
			->onAreaCleared(); // a battle host waits until the clients report that their players go on
	if(!scene.authority->decidesBattle() && sceneKind(the<Game>().getSceneType()).serverClearsAreas)
		return cclog("client is controlled by server");
	readyToNextArea();
	scene.authority->onAreaCleared();
}

void BattleCourse::waveStory()
{
	const auto &map = the<MapLayer>();
	betweenWaves = true;
	const StoryMoment cleared{StoryMoment::waveCleared, map.getCurAreaIndex(), map.get_cur_monster_wave()};
	the<StoryMgr>().playStory(the<Game>().getSceneID(), cleared, the<SceneEntry>().whileHere([this] {
		betweenWaves = false;
		if(!the<MapLayer>().checkNextWaveInCurArea())
			allMonstersCleared(false);
	}));
}

// The time limit of the area is over, so its remaining monsters no longer count. If waves come by a timer, the next one
// comes now.
void BattleCourse::areaPassTimesUp()
{
	cclog("Game.areaPassTimesUp called");
	the<Scene>().freezeAllMons();
	stopTimer(TimerType::eAreaPassTime);
	stopTimer(TimerType::eMonWave);
	if(portalDecides())
		return;
	if(the<MapLayer>().hasMonWaveTimer() && the<MapLayer>().moreWavesInCurArea())
		return monWaveTimer();
	allMonstersCleared(true);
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

void BattleCourse::startTimer(TimerType::Value type, double seconds, void (BattleCourse::*out)())
{
	stopTimer(type);
	if(seconds > 0)
		the<Scene>().later(seconds, [this, type, out, mine = timers[type]] {
			if(timers[type] == mine)
				(this->*out)();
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
	const int id = monster.mTpltID;
	auto &player = the<RoleController>();
	if(id == TUTORIAL_BOSS) {
		player.log_event(LogEventType::eKillMorvath, true);
		if(player.get_lv() == 1)
			player.simulateLvUp(2);
	}
	auto &blade = the<QTEController>();
	if(blade.slashes() && !the<MapLayer>().checkOneForAllInCurArea(id))
		return; // The same blow has killed a boss. After the slashing game, that boss decides whether the area is won.
	const bool decided = passed || failed; // poison may kill a boss while the result is displayed
	if(decided || !blade.checkQTEActive(monster, the<SceneEntry>().whileHere([this, id] { settle(id); })))
		settle(id);
}

void BattleCourse::settle(int monsterId)
{
	if(runs() || failed)
		return;
	auto &scene = the<Scene>();
	const auto &map = the<MapLayer>();
	const auto living = scene.getAreaMonsters(true);
	const bool empty = living.empty(), lastWave = !map.moreWavesInCurArea();
	const bool all = map.checkOneForAllInCurArea(monsterId);
	if(all)
		for(Monster *it : living)
			it->forceDeath();
	const bool lastArea = lastWave && !map.getNextArea();
	if(all || (empty && lastArea && the<SceneFeatures>().here().isLastMap() && !portalDecides()))
		wonByLastHit();
	if(empty && lastArea && the<Game>().getSceneType() == SceneType::stTower) {
		the<Huds>().setDisableButtons(true);
		the<HudTimers>().clearTimer(TimerType::eTower); // the player has won in time
	}
	if((all || empty) && lastWave)
		areaKilled();
}

void BattleCourse::wonByLastHit()
{
	showFullScreenUIEffect(FINAL_KILL);
	alreadyPassed();
	the<Game>().slowDown();
}

void BattleCourse::areaKilled()
{
	the<Scene>().freezeAllMons(true); // only freezes monsters that would be revived
	if(sceneRowId(the<Game>().getSceneID()) == CREATE_ROLE_DUNGEON_ID && !std::exchange(firstAreaTold, true))
		the<RoleController>().log_event(LogEventType::eKillFirstAreaMonsters, true);
}

// ---------------------------------------------------------------- areas

void BattleCourse::go(Stage to)
{
	using enum Areas::Hold;
	stage = to;
	auto &hold = the<Scene>().areas.hold;
	if(hold != afterLoop)
		hold = stage == Stage::fight ? area : onTheWay;
}

void BattleCourse::readyToNextArea()
{
	if(stage == Stage::fight)
		go(Stage::cleared);
}

void BattleCourse::toldToGoOn()
{
	if(the<SceneEntry>().isEnterSceneCompleted())
		readyToNextArea();
	else
		clearedBefore = true;
}

void BattleCourse::advance()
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
	the<StoryMgr>().playStory(the<Game>().getSceneID(), {StoryMoment::areaCleared, ++areasCleared},
							  the<SceneEntry>().whileHere([this] { prepareNextArea(); }));
}

void BattleCourse::prepareNextArea()
{
	showGoGo();
	if(const auto next = the<MapLayer>().getNextArea()) {
		cclog("go to next area, pendingNextAreaX %d", next->x);
		pendingNextAreaX = next->x;
		stage = Stage::walk;
		return;
	}
	cclog("instance complete");
	if(the<MapLayer>().createDungeonPortal())
		go(Stage::fight); // the hero can now walk through the portal to the next map
	else
		nextDungeon();
}

void BattleCourse::inNextArea()
{
	if(!the<Scene>().authority->decidesBattle())
		the<SceneController>().sendRequestNextArea();
	the<SceneFeatures>().here().inNextArea();
	go(Stage::fight);
	pendingNextAreaX.reset();
	hideGoGo();
	const int loop = the<MapLayer>().goNextArea();
	cclog("in next area, goNextRes %d, curSceneType = %d", loop, the<Game>().getSceneType());
	if(loop < 0)
		the<DungeonController>().enterNextDungeon();
	else if(loop > 0)
		the<MapView>().awaitLoop(loop);
	else {
		if(sceneRowId(the<Game>().getSceneID()) == CREATE_ROLE_DUNGEON_ID && the<MapLayer>().getCurAreaIndex() == 2) {
			if(FightingUI *hud = the<Huds>().get<FightingUI>())
				hud->updateSkillButtons(); // the tutorial has hidden the skill buttons so far
			the<GuideManager>().showGuide(GuideId::GUIDE_SKILL_ATTACK);
		}
		areaEntered();
		passDesertedArea();
	}
}

// Ends an area without monsters, for example because the tables lack all of them. Otherwise the barrier (campaign
// level) would never end.
void BattleCourse::passDesertedArea()
{
	if(the<Game>().getSceneType() != SceneType::stCopy || emptyUntil || the<Scene>().areaMonsterNum() > 0)
		return;
	ccwarn("skipping area %d of scene %d, which has no monsters", the<MapLayer>().getCurAreaIndex(),
		   the<Game>().getSceneID());
	killMonster();
}

void BattleCourse::areaEntered()
{
	the<DungeonController>().save_dungeon_check_point();
	const auto &area = the<Scene>().areas.current;
	const MainRole *hero = the<Game>().getMainRole();
	if(!area || !hero)
		return;
	hero->followers->updateFollowersActArea(*area);
	awaitEmptyArea();
}

void BattleCourse::awaitEmptyArea()
{
	const auto &area = the<Scene>().areas.current;
	const auto way = the<MapLayer>().check_empty_area();
	emptyUntil = area && way ? std::optional(area->x + *way) : std::nullopt;
}

void BattleCourse::passEmptyArea()
{
	const MainRole *hero = the<Game>().getMainRole();
	if(!emptyUntil || !hero || hero->position().x < *emptyUntil)
		return;
	emptyUntil.reset();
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
	leave();
	pendingNextDungeon = true;
	if(the<Scene>().authority->decidesBattle())
		the<SceneFeatures>().here().won();
	else
		the<SceneController>().sendRequestNextDungeon();
}

// ---------------------------------------------------------------- result

void BattleCourse::alreadyPassed()
{
	passed = true;
	stopTimeLimits();
	if(MainRole *hero = the<Game>().getMainRole())
		hero->invulnerable.runAtLeast(Deadline::FOREVER);
	the<Huds>().setDisableButtons(true);
}

void BattleCourse::mainRoleDeath()
{
	FightingUI::setAutofightMarkVisible(false);
	if(passed || failed)
		return;
	the<SceneFeatures>().here().heroDied();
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

void BattleCourse::lose()
{
	stopAutoFight();
	alreadyFailed();
	showDefeat();
}

void BattleCourse::NPCEscape(bool win, Obj *npc)
{
	if(npc && the<DungeonController>().isLastDungeon())
		the<MapLayer>().removeEscapeNPC(*npc);
	if(!win)
		return;
	alreadyPassed();
	allMonstersCleared(true);
}

void BattleCourse::stopAutoFight()
{
	FightingUI::setAutofightMarkVisible(false);
	MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return;
	hero->brain->stop();
	hero->ownBody().brain->stop(); // otherwise the hero would fight on once he gets his own body back
	hero->followers->stopAI();
}

// The battle counts as failed, so that nothing else can decide it until the server lets the hero leave.
void BattleCourse::goHome()
{
	stopAutoFight();
	alreadyFailed();
	stopTimeLimits();
	if(MainRole *hero = the<Game>().getMainRole())
		hero->riding.offMount();
	the<GameMgr>().returnToMainScene();
}

void BattleCourse::victory(Call then)
{
	alreadyPassed(); // not called yet if the battle has ended without a last hit
	stopAutoFight();
	MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return then();
	if(!hero->isBodyChanged())
		return hero->victory(std::move(then));
	hero->unchangeBody();
	the<Scheduler>().delayCall(
		the<SceneEntry>().whileHere([then = std::move(then)] { the<Game>().getMainRole()->victory(then); }),
		BACK_IN_HIS_BODY);
}
