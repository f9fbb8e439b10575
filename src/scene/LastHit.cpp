#include "scene/LastHit.h"
#include "features/qte/QTEController.h"
#include "hud/BattleCues.h"
#include "hud/HudTimers.h"
#include "hud/Huds.h"
#include "scene/AreaFight.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/SceneFeature.h"
#include "scene/TutorialBattle.h"
#include "scene/actors/Monster.h"
#include "scene/map/MapLayer.h"

namespace {
void showWonByLastHit()
{
	constexpr int FULL_SCREEN_EFFECT_ID = 158;
	showFullScreenUIEffect(FULL_SCREEN_EFFECT_ID);
	the<BattleOutcome>().alreadyPassed();
	the<GameSpeed>().slowDown();
}

// Clearing this map wins the battle unless another map follows, or escorted NPCs still have to escape.
bool isWonByClearingMap()
{
	return the<SceneFeatures>().getCurrentFeature().isLastMap() && !the<AreaFight>().isWonByNpcEscape();
}

void endFightIfWon(int monsterId)
{
	if(the<AreaFight>().isLoopMapPendingOrRunning() || the<BattleOutcome>().isFailed())
		return;

	const auto &map = the<MapLayer>();
	constexpr bool ONLY_LIVING = true;
	const auto livingMonsters = the<Scene>().getAreaMonsters(ONLY_LIVING);
	const bool isAreaEmpty = livingMonsters.empty();
	const bool isLastWave = !map.waves.moreWavesInCurArea();
	const bool isMapCleared = isAreaEmpty && isLastWave && !map.getNextArea();

	const bool winsBattleAlone = map.checkOneForAllInCurArea(monsterId);
	if(winsBattleAlone)
		for(Monster *monster : livingMonsters)
			monster->forceDeath();
	if(winsBattleAlone || (isMapCleared && isWonByClearingMap()))
		showWonByLastHit();

	if(isMapCleared && the<Game>().getSceneType() == SceneType::stTower) {
		the<Huds>().setDisableButtons(true);
		the<HudTimers>().clearTimer(TimerType::eTower); // the player has won in time
	}

	if(isLastWave && (winsBattleAlone || isAreaEmpty)) {
		constexpr bool ONLY_REVIVED = true;
		the<Scene>().freezeAllMons(ONLY_REVIVED);
		the<TutorialBattle>().onAreaMonstersKilled();
	}
}
}

void lastHitOnMonster(Monster &monster)
{
	const int monsterId = monster.mTpltID;
	the<TutorialBattle>().onMonsterKilled(monsterId);

	auto &quickTimeEvents = the<QTEController>();
	// Other monsters may die during the finishing move on a boss. Their deaths are ignored here, because the end of the
	// move checks whether the area is won. The only exception is a monster whose death alone wins the area.
	if(quickTimeEvents.isFinishingMoveActive() && !the<MapLayer>().checkOneForAllInCurArea(monsterId))
		return;

	// No finishing move plays in a decided battle, even if poison kills a boss.
	const auto &outcome = the<BattleOutcome>();
	const bool isDecided = outcome.isPassed() || outcome.isFailed();
	const auto onMoveEnded = the<SceneEntry>().whileInScene([monsterId] { endFightIfWon(monsterId); });
	const bool playsFinishingMove = !isDecided && quickTimeEvents.checkQTEActive(monster, onMoveEnded);
	if(!playsFinishingMove)
		endFightIfWon(monsterId);
}
