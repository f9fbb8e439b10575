#include "features/dungeon/DungeonController.h"
#include "battle/BattleAuthority.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/DungeonCfg.h"
#include "config/tables/ExpCfg.h"
#include "config/tables/SceneCfg.h"
#include "core/Format.h"
#include "core/Log.h"
#include "features/dungeon/BarrierReturn.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonDrawUI.h"
#include "features/dungeon/NewRoleDungeons.h"
#include "features/login/LoginEvents.h"
#include "features/role/RoleController.h"
#include "features/skill/SkillController.h"
#include "features/story/StoryMgr.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/Victory.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapLayer.h"
#include "ui/Screens.h"

void DungeonController::start()
{
	the<Campaign>().start();
	the<SceneFeatures>().registerMode({SceneType::stCopy}, *this);

	disconnectSubscription = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] {
		clearDungeonData();
		requestedMap = {};
	});
	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t scene) { onSceneEntered(scene); });
	subscribeToRewards();
}

// ---------------------------------------------------------------- from map to map

void DungeonController::enterDungeon(int barrier, int order)
{
	// Do nothing while the player is already entering another scene, which would be mistaken for this barrier.
	if(the<GameSocket>().isReplyPending(SceneEntered::command))
		return;

	run.barrier = barrier;
	run.order = order;
	if(order == 1)
		collectedItems.clear(); // at once, because no map follows if the server refuses the barrier
	const DungeonRow *row = the<DungeonCfg>().getBaseDungeon(barrier, order);
	if(!row)
		return ccerr("can't find config for dungeon barrier %d, order %d", barrier, order);

	the<BarrierReturn>().onDungeonEntered(barrier);
	requestedMap = {barrier, order, row->scene_res_id};
	the<SceneController>().enterScene(row->scene_res_id);
}

void DungeonController::onSceneEntered(int64_t scene)
{
	collectedItems.clear(); // the server only wants to know about the items of a barrier's last map
	const SceneRow *row = the<SceneCfg>().get(scene);
	const bool isBarrierMap = row && row->sceneType == SceneType::stCopy;
	if(!isBarrierMap) // perhaps because the server has refused the barrier
		return clearDungeonData();

	if(requestedMap.scene == row->sceneId) {
		run.barrier = requestedMap.barrier;
		run.order = requestedMap.order;
	}
}

bool DungeonController::isLastDungeon() const
{
	const int64_t scene = the<Game>().getSceneID();
	const int type = the<Game>().getSceneType();
	// If a new role plays only one dungeon, it doesn't count as the last: its story follows without a victory pose.
	if(const auto newRoleDungeon = findNewRoleDungeon(scene))
		return !newRoleDungeon->isFirst && !newRoleDungeon->nextScene;
	if(type == SceneType::stGuardDungeon || type == SceneType::stTrialDungeon)
		return true;
	return !the<DungeonCfg>().getBaseDungeon(run.barrier, run.order + 1);
}

void DungeonController::enterNextDungeon()
{
	const int64_t scene = the<Game>().getSceneID();
	if(!the<Scene>().authority->isBattleDecidedHere())
		return the<SceneController>().sendRequestNextDungeon();
	if(const int next = getNextCreateRoleDungeon(scene))
		return the<SceneController>().enterScene(next);
	if(the<DungeonCfg>().getBaseDungeon(run.barrier, run.order + 1))
		return enterDungeon(run.barrier, run.order + 1);
	the<StoryMgr>().playStory(scene, {StoryMoment::afterFight}, [this] { showResult(); });
}

void DungeonController::showResult()
{
	if(the<Screens>().showIfRegistered("DungeonResultUI"))
		return;
	updateScore();
	passBarrier();
	leaveDungeon();
}

void DungeonController::leaveDungeon()
{
	clearDungeonData();
	the<SceneController>().leaveDungeon();
	the<SkillController>().clear_change_weapon();
}

void DungeonController::clearDungeonData()
{
	run = {};
}

// True if the server has sent no record of the barrier, or if the barrier is open but not passed yet.
bool DungeonController::isCurrentBarrierFirstFight() const
{
	const auto *info = the<Campaign>().getBarrierInfo(run.barrier);
	return !info || (info->enable == 1 && info->evaluation == DungeonEvaluation::eNotPass);
}

void DungeonController::save_dungeon_check_point()
{
	if(!CHECK_POINT_ENABLED || !run.barrier || !isCurrentBarrierFirstFight())
		return;
	const std::string checkPoint =
		fillPlaceholders("cp_dungoen_%d_area_%d", {the<Game>().getSceneID(), the<MapLayer>().getCurAreaIndex()});
	the<GameSocket>().send(ReportCheckpointReached{run.barrier, checkPoint});
}

// ---------------------------------------------------------------- the score

void DungeonController::storeEvaluationPerArea()
{
	run.areas.push_back(takeAreaRecord());
}

DungeonScore DungeonController::getDungeonScore()
{
	updateScore();
	return run.score;
}

void DungeonController::updateScore()
{
	run.score = calculateScore(run.areas, run.barrier);
}

// ---------------------------------------------------------------- reports to the server, and its rewards

void DungeonController::subscribeToRewards()
{
	the<GameSocket>().on<BarrierRewards>([this](const BarrierRewards &reply) {
		rewards = reply.reward_items;
		collectedItems.replaceReported(reply.extra_reward_items);
	});
}

// The server's reply contains the barrier's rewards.
void DungeonController::prefinishInfo()
{
	rewards.reset();
	collectedItems.onReported();
	the<GameSocket>().send(RequestBarrierRewards{run.barrier, collectedItems.toMessageItems()});
}

void DungeonController::passBarrier()
{
	// The first dungeons of a new role don't belong to a barrier. After level 1, only the last of them is reported.
	if(!run.barrier && the<RoleController>().get_lv() > 1 && !isLastCreateRoleDungeon(the<Game>().getSceneID()))
		return;
	the<GameSocket>().send(ReportBarrierWon{.barrier_id = run.barrier,
											.evaluation = uint8_t(run.score.grade),
											.reward_items = collectedItems.toMessageItems(),
											.battle_used_time = run.score.battleUsedTime});
}

void DungeonController::barrierFailed()
{
	the<GameSocket>().send(ReportBarrierLost{run.barrier});
}

// ---------------------------------------------------------------- the SceneFeature of the barrier's maps

bool DungeonController::continuesPreviousMap()
{
	return run.order > 1;
}

bool DungeonController::keepsHeroAttributes()
{
	const int64_t scene = the<Game>().getSceneID();
	return continuesPreviousMap() || (isCreateRoleDungeon(scene) && !isFirstCreateRoleDungeon(scene));
}

TimeLimit DungeonController::getTimeLimit()
{
	const BarrierRow *row = the<BarrierCfg>().get(run.barrier);
	if(continuesPreviousMap() || !row || row->pass_condition != BarrierPassCondition::eStrike)
		return {};
	const auto onTimeOver = [this] {
		barrierFailed();
		the<BattleOutcome>().loseBattle();
	};
	return {double(row->time_limit), onTimeOver};
}

void DungeonController::onLastAreaCleared()
{
	const MainRole *hero = the<Game>().getMainRole();
	if(!isLastDungeon()) {
		if(hero && hero->attr.hp > 0) // a hero who was defeated at the same time gets the defeat screen
			enterNextDungeon();
		return;
	}
	cclog("last Dungeon");
	the<Event>().Trigger(ON_DUNGEON_PASSED); // collects the items on the ground, before a story removes them
	prefinishInfo();
	the<BattleOutcome>().victory([this] { enterNextDungeon(); });
}

void DungeonController::onHeroDied()
{
	barrierFailed();
}

// The rewards granted by the server, or those in the table if the server hasn't replied yet. The first victory brings
// more. The last dungeon of a new role has no barrier, but brings the experience for the next level.
Victory DungeonController::getVictoryRewards()
{
	const BarrierRow *row = the<BarrierCfg>().get(run.barrier);
	if(!row) {
		const ExpRow *level = isLastCreateRoleDungeon(the<Game>().getSceneID()) ? the<ExpCfg>().get(1) : nullptr;
		return {.leftText = level ? std::to_string(level->exp) : ""};
	}

	RewardItems victoryRewards = rewards ? *rewards : rewardsStrToRewardItems(row->reward);
	const auto *info = the<Campaign>().getBarrierInfo(run.barrier);
	const bool isFirstVictory = info && info->evaluation == DungeonEvaluation::eNotPass;
	if(isFirstVictory)
		victoryRewards = merge_rewards({victoryRewards, rewardsStrToRewardItems(row->boss_reward),
										rewardsStrToRewardItems(row->first_pass_reward)});
	return {.rewards = victoryRewards};
}

// Cards are only drawn after barriers of type eSingle. After a lost connection there is no current barrier, so no
// cards.
void DungeonController::leaveAfterResult()
{
	if(Campaign::getDungeonType(run.barrier) == DungeonType::eSingle && !isCreateRoleDungeon(the<Game>().getSceneID()))
		DungeonDrawUI::showDlg();
	else
		leaveDungeon();
}

// ---------------------------------------------------------------- the first dungeons of a new role

bool DungeonController::isCreateRoleDungeon(int64_t scene) const
{
	return findNewRoleDungeon(scene).has_value();
}

bool DungeonController::isFirstCreateRoleDungeon(int64_t scene) const
{
	const auto dungeon = findNewRoleDungeon(scene);
	return dungeon && dungeon->isFirst;
}

bool DungeonController::isLastCreateRoleDungeon(int64_t scene) const
{
	const auto dungeon = findNewRoleDungeon(scene);
	return dungeon && !dungeon->nextScene;
}

int DungeonController::getNextCreateRoleDungeon(int64_t scene) const
{
	const auto dungeon = findNewRoleDungeon(scene);
	return dungeon ? dungeon->nextScene : 0;
}
