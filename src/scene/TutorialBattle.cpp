/*
 * Guides a new player through the tutorial battle: shows guides, refreshes the skill buttons and
 * logs milestones through RoleController. Four of the handlers check the current scene, while the
 * one for kills goes by the monster's id alone. The only state is the flag that lets the event for
 * the first area be logged once.
 */
#include "scene/TutorialBattle.h"
#include "config/tables/SceneCfg.h"
#include "features/guide/GuideManager.h"
#include "features/role/RoleController.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/map/MapLayer.h"

namespace {
constexpr int TUTORIAL_BOSS_ID = 42990204;

bool isInTutorialBattle()
{
	return sceneRowId(the<Game>().getSceneID()) == CREATE_ROLE_DUNGEON_ID;
}
}

void TutorialBattle::onBattleEntered()
{
	if(isInTutorialBattle())
		the<GuideManager>().showGuide(GuideId::GUIDE_MOVE_AND_ATTACK);
}

void TutorialBattle::onNextAreaEntered()
{
	constexpr int AREA_WITH_SKILLS = 2; // the skill buttons are hidden before
	if(!isInTutorialBattle() || the<MapLayer>().getCurAreaIndex() != AREA_WITH_SKILLS)
		return;
	if(FightingUI *hud = the<Huds>().get<FightingUI>())
		hud->updateSkillButtons();
	the<GuideManager>().showGuide(GuideId::GUIDE_SKILL_ATTACK);
}

void TutorialBattle::onEmptyAreaCrossed()
{
	if(isInTutorialBattle())
		the<RoleController>().log_event(LogEventType::eFinishMovetoEmptyArea, true);
}

void TutorialBattle::onMonsterKilled(int monsterId)
{
	if(monsterId != TUTORIAL_BOSS_ID)
		return;
	auto &player = the<RoleController>();
	player.log_event(LogEventType::eKillMorvath, true);
	// A hero at any other level keeps it; for him the kill is just logged.
	if(player.get_lv() == 1)
		player.raiseLevelBeforeServer(2);
}

void TutorialBattle::onAreaMonstersKilled()
{
	if(!isInTutorialBattle() || isFirstAreaReported)
		return;
	// Later areas report through the same function, and return early from now on.
	isFirstAreaReported = true;
	the<RoleController>().log_event(LogEventType::eKillFirstAreaMonsters, true);
}
