#include "features/task/TaskWalks.h"
#include "config/tables/NpcCfg.h"
#include "config/tables/SceneCfg.h"
#include "config/tables/TaskCfg.h"
#include "core/Log.h"
#include "core/Scheduler.h"
#include "features/dungeon/BarrierPath.h"
#include "features/dungeon/EliteDungeonUI.h"
#include "features/equip/EquipRules.h"
#include "features/guide/GuideManager.h"
#include "features/task/TaskController.h"
#include "hud/OpenFunction.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "ui/Screens.h"
#include "ui/Turns.h"

namespace {
void walkToNpc(int npcId)
{
	const NpcRow *npc = the<NpcCfg>().get(npcId);
	MainRole *hero = the<Game>().getMainRole();
	if(!npc || !hero)
		return;

	const bool isInSameScene = npc->scene == sceneRowId(the<Game>().getSceneID());
	if(isInSameScene)
		return hero->path.autoFindPath({.scene = npc->scene, .npcid = ObjId(npcId)});

	const SceneRow *scene = the<SceneCfg>().get(npc->scene);
	if(!scene || scene->sceneType != SceneType::stTown)
		return ccerr("[AutoFindPath]: attemp to find a scene %d which is not stTown", npc->scene);
	hero->path.autoFindPath({.autoFindPathType = AutoFindPathType::eScene, .scene = npc->scene});
}

// Leads the player to where an accepted task can be done.
void leadToGoal(const TaskContent &goal)
{
	if(goal.kind == "finish_barrier" && the<Game>().isTown())
		leadPlayerToBarrier(goal.a);
	if(goal.kind == "equip_level")
		the<Screens>().show("EquipUI", {.number = EquipTab::UpgradeQuality});
}

bool requiresSeveralVictories(const TaskRow &task)
{
	return task.type == TaskType::eBranchTask && task.content.kind == "finish_barrier" && task.content.b > 1;
}
}

void TaskWalks::walkToActiveTask()
{
	if(const DATA_TASK_ITEM *task = tasks.chooseForTracker())
		walkToTask(task->id);
}

void TaskWalks::walkToTask(int id)
{
	using enum TaskStatus::Value;
	isRepeatingBarrier = false;
	const DATA_TASK_ITEM *task = tasks.find(id);
	const TaskRow *row = the<TaskCfg>().get(id);
	if(!task || !row)
		return;
	followedTask = id;

	const bool isOnlyTalk = row->content.kind.empty();
	if(task->status == eAccepted && isOnlyTalk)
		completeTalkTask(id); // `task` is deliverable now

	isRepeatingBarrier = task->status == eAccepted && requiresSeveralVictories(*row);
	switch(task->status) {
	case eAcceptable:
	case eUnacceptable: return walkToNpc(row->start_npc);
	case eAccepted: return leadToGoal(row->content);
	case eDeliverable:
		if(row->content.kind == "equip_level")
			the<TaskController>().deliverTask(id);
		return walkToNpc(row->end_npc);
	default: return;
	}
}

// The player only has to talk to the NPC who accepts the delivery, so the task can be handed in at once.
void TaskWalks::completeTalkTask(int id)
{
	tasks.markDeliverable(id);
	onTaskCompleted(id);
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE);
}

void TaskWalks::walkToFollowedTask()
{
	if(followedTask)
		walkToTask(followedTask);
	else
		walkToActiveTask();
}

void TaskWalks::resumeInterruptedWalk()
{
	const bool wasInterrupted = isInterrupted;
	isInterrupted = false;
	if(wasInterrupted && followedTask)
		the<Scheduler>().delayCall([task = followedTask] { the<TaskController>().findPathByTask(task); },
								   TaskController::SCREEN_CLOSE_SECONDS);
}

void TaskWalks::walkToNewMainTask()
{
	// The tasks may arrive at login or after a fight, before the hero is in town. Then the player decides where to go.
	if(!the<SceneEntry>().isInTown())
		return;
	// A new game function is being presented, or its tutorial guides the player.
	if(the<OpenFunction>().isShowingOpenFunction() || the<GuideManager>().isTeachingFeature())
		return;

	the<Turns>().enqueue(Turns::errand, [this] {
		const TaskList::Tasks tasksNow = tasks.getAll(); // a walk may change the list
		for(auto &[id, task] : tasksNow) {
			const TaskRow *row = the<TaskCfg>().get(id);
			const bool isMainTask = row && row->type == TaskType::eMainTask;
			if(isMainTask && task.status == TaskStatus::eAcceptable)
				walkToTask(id);
		}
	});
}

void TaskWalks::walkToDelivery()
{
	the<Turns>().enqueue(Turns::delivery, [this] {
		if(!taskToDeliver || the<GuideManager>().getCurGuideInfo().guide)
			return;

		EliteDungeonUI::closeDlg(); // It was reopened after the fight, before the server reported the completed task.
		the<Turns>().removeEntries(Turns::errand); // The walk to the next task has to wait until this one is handed in.
		const int completedTask = taskToDeliver;
		taskToDeliver = 0;
		walkToTask(completedTask);
	});
}

void TaskWalks::onTaskDelivered(int id)
{
	// The player may have handed in the task without this walk. Otherwise the hero would walk to the task's NPC again
	// on the next return to town, and EliteDungeonUI wouldn't reopen after a fight.
	if(taskToDeliver == id)
		taskToDeliver = 0;
}
