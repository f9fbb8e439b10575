#include "scene/AreaFight.h"
#include "battle/BattleAuthority.h"
#include "config/GameCfg.h"
#include "core/Event.h"
#include "core/Log.h"
#include "features/dungeon/DungeonController.h"
#include "features/story/StoryMgr.h"
#include "hud/HudTimers.h"
#include "scene/BattleCourse.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/SceneKind.h"
#include "scene/actors/Allies.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Portal.h"
#include "scene/map/MapLayer.h"
#include "scene/map/MapView.h"

void AreaFight::resetForBattle()
{
	isWaveStoryPlaying = false;
}

// ---------------------------------------------------------------- waves

bool AreaFight::isWonByNpcEscape() const
{
	const auto portals = the<Scene>().getAreaObjsByType(ObjType::ePortal);
	if(portals.empty())
		return false;
	const auto &portal = static_cast<const Portal &>(*portals.front());
	return portal.getPortalType() == PortalType::eNPCEscapePortal && portal.getNPCEscapeAndWin();
}

bool AreaFight::isLoopMapPendingOrRunning() const
{
	const auto &view = the<MapView>();
	if(view.isLoopMapPending())
		return true;
	return view.getMapMode() == MapMode::eInfinite && !view.isLoopMapEnd();
}

void AreaFight::killMonster()
{
	if(!the<BattleCourse>().isStayingInArea() || isWaveStoryPlaying || isLoopMapPendingOrRunning())
		return;

	const int monstersLeft = the<Scene>().areaMonsterNum();
	cclog("mons remain:%d", monstersLeft);
	if(monstersLeft > 0)
		return;

	the<Event>().Trigger(ON_KILL_ONE_WAVE_MONS);
	stopTimer(TimerType::eAreaPassTime);
	if(!isWonByNpcEscape())
		allMonstersCleared();
}

// The current wave is over. The next one follows, or the area ends.
void AreaFight::allMonstersCleared()
{
	const auto &outcome = the<BattleOutcome>();
	if(outcome.isFailed())
		return;

	auto &map = the<MapLayer>();
	const bool isHost = the<GameCfg>().serverMode; // a battle host plays no stories
	if(isHost) {
		if(!map.waves.checkNextWaveInCurArea())
			endArea();
		return;
	}

	if(outcome.isPassed())
		return endArea(); // the remaining waves don't come any more
	if(!map.hasMonWaveTimer())
		return playWaveStory();
	if(!map.waves.moreWavesInCurArea()) // otherwise, the next wave comes when the timer runs out
		endArea();
}

// Plays the story that follows the current wave, if there is one. Then the next wave starts, or the area ends.
void AreaFight::playWaveStory()
{
	isWaveStoryPlaying = true;
	const auto onStoryEnded = [this] {
		isWaveStoryPlaying = false;
		const bool hasNextWave = the<MapLayer>().waves.checkNextWaveInCurArea();
		if(!hasNextWave && !the<BattleOutcome>().isFailed())
			endArea();
	};

	const auto &map = the<MapLayer>();
	const StoryMoment moment{StoryMoment::waveCleared, map.getCurAreaIndex(), map.waves.get_cur_monster_wave()};
	the<StoryMgr>().playStory(the<Game>().getSceneID(), moment, the<SceneEntry>().whileInScene(onStoryEnded));
}

void AreaFight::endArea()
{
	auto &scene = the<Scene>();
	const MainRole *hero = the<Game>().getMainRole();
	scene.clearAllReviveMons(hero ? hero->position().x : scene.visibleRect.x);

	if(the<GameCfg>().serverMode)
		return scene.authority->onAreaCleared(); // the battle host then waits until a client requests the next area
	if(!scene.authority->isBattleDecidedHere() && sceneKind(the<Game>().getSceneType()).serverClearsAreas)
		return cclog("client is controlled by server");

	the<BattleCourse>().readyToNextArea();
	scene.authority->onAreaCleared();
}

void AreaFight::NPCEscape(bool winsBattle, Obj *npc)
{
	if(npc && the<DungeonController>().isLastDungeon())
		removeEscapeNPC(*npc);
	if(!winsBattle)
		return;
	the<BattleOutcome>().alreadyPassed();
	allMonstersCleared();
}

// ---------------------------------------------------------------- time limits

void AreaFight::startAreaPassTimer(double seconds)
{
	startTimer(TimerType::eAreaPassTime, seconds, [this] { areaPassTimesUp(); });
	the<HudTimers>().startAreaPassTimer(seconds, {});
}

// The remaining monsters of the area no longer count. If waves come by a timer, the next one comes now.
void AreaFight::areaPassTimesUp()
{
	cclog("Game.areaPassTimesUp called");
	the<Scene>().freezeAllMons();
	stopTimers();

	if(isWonByNpcEscape())
		return;
	if(the<MapLayer>().hasMonWaveTimer() && the<MapLayer>().waves.moreWavesInCurArea())
		return monWaveTimer();
	allMonstersCleared();
}

void AreaFight::startMonWaveTimer(double seconds)
{
	startTimer(TimerType::eMonWave, seconds, [this] { monWaveTimer(); });
	the<HudTimers>().startMonWaveTimer(seconds, {});
}

// Starts the next wave, and the timer for the one after it.
void AreaFight::monWaveTimer()
{
	cclog("monWaveTimer");
	auto &map = the<MapLayer>();
	map.waves.checkNextWaveInCurArea();
	startMonWaveTimer(map.waves.moreWavesInCurArea() ? map.getMonWaveTimer() : 0);
}

void AreaFight::startTimer(TimerType::Value type, double seconds, std::function<void()> onTimeUp)
{
	stopTimer(type);
	if(seconds <= 0)
		return;
	const int startNumber = timerStarts[type];
	the<Scene>().callLater(seconds, [this, type, onTimeUp = std::move(onTimeUp), startNumber] {
		if(timerStarts[type] == startNumber)
			onTimeUp();
	});
}

void AreaFight::stopTimer(TimerType::Value type)
{
	timerStarts[type]++;
	the<HudTimers>().clearTimer(type);
}

void AreaFight::stopTimers()
{
	stopTimer(TimerType::eAreaPassTime);
	stopTimer(TimerType::eMonWave);
}
