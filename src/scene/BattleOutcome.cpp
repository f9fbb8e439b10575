#include "scene/BattleOutcome.h"
#include "app/GameMgr.h"
#include "core/Scheduler.h"
#include "features/dungeon/DungeonController.h"
#include "hud/FightingUI.h"
#include "hud/HudTimers.h"
#include "hud/Huds.h"
#include "scene/AreaFight.h"
#include "scene/Bout.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/SceneFeature.h"
#include "scene/SceneKind.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "ui/Screens.h"

namespace {
// Stops the time limit of the barrier (campaign level) or tower floor. It must not cause a defeat once the battle is
// decided.
void stopTimeLimits()
{
	for(auto limit : {TimerType::eDungeon, TimerType::eTower})
		the<HudTimers>().clearTimer(limit);
}
}

void BattleOutcome::resetForBattle()
{
	passed = false;
	failed = false;

	// The fight may have been decided while the scene was loading.
	const Bout *fight = the<SceneFeatures>().getCurrentBout<Bout>();
	if(fight && fight->isFightOver())
		alreadyPassed();
}

void BattleOutcome::alreadyPassed()
{
	passed = true;
	stopTimeLimits();
	if(MainRole *hero = the<Game>().getMainRole())
		hero->invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	the<Huds>().setDisableButtons(true);
}

// ---------------------------------------------------------------- defeat

void BattleOutcome::mainRoleDeath()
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

void BattleOutcome::loseBattle()
{
	stopAutoFight();
	alreadyFailed();
	showDefeat();
}

void BattleOutcome::showDefeat()
{
	the<AreaFight>().stopTimers();
	stopTimeLimits();
	the<Huds>().setDisableButtons(true); // also closes the question whether the player wants to leave
	if(!the<Screens>().showIfRegistered("DungeonFailUI"))
		the<DungeonController>().leaveDungeon();
}

// The battle counts as failed, so that nothing else can decide it until the server lets the hero leave.
void BattleOutcome::returnToTown()
{
	stopAutoFight();
	alreadyFailed();
	stopTimeLimits();
	if(MainRole *hero = the<Game>().getMainRole())
		hero->riding.offMount();
	the<GameMgr>().returnToMainScene();
}

// ---------------------------------------------------------------- victory

void BattleOutcome::victory(Call onPoseEnded)
{
	constexpr double POSE_DELAY_SECONDS = 0.5; // between the hero getting his own body back and his victory pose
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

void BattleOutcome::stopAutoFight()
{
	FightingUI::setAutofightMarkVisible(false);
	MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return;
	hero->brain->stop();
	hero->getOriginalBody().brain->stop(); // otherwise the hero would fight on once he gets his own body back
	hero->followers->stopAI();
}
