#include "features/task/TaskController.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/ChapterCfg.h"
#include "config/tables/NpcCfg.h"
#include "config/tables/SceneCfg.h"
#include "config/tables/TaskCfg.h"
#include "core/Log.h"
#include "core/Scheduler.h"
#include "engine/Theatre.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/EliteDungeonUI.h"
#include "features/equip/EquipRules.h"
#include "features/guide/GuideManager.h"
#include "features/reward/RewardController.h"
#include "features/role/RoleController.h"
#include "features/task/NpcDialog.h"
#include "features/task/TaskUI.h"
#include "hud/NoticeEvents.h"
#include "hud/OpenFunction.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"
#include "ui/Turns.h"

namespace {
using enum TaskStatus::Value;
constexpr int ACCEPTED_EFFECT = 29, DELIVERED_EFFECT = 30;

void playTaskEffect(int effectId)
{
	the<Turns>().enqueueAnnouncement(Turns::task, [=] {
		const auto effect = SceneEffect::create(effectId);
		const Size window = the<Theatre>().visibleSize();
		effect->setPosition(window.width / 2, window.height / 2);
		the<Theatre>().stage()->add(effect, LayerOrder::eULTips);
		return effect;
	});
}
}

void TaskController::start()
{
	the<Screens>().registerScreen<TaskUI>();
	the<Functions>().registerCallbacks(FunctionIDS::Task, {.anythingToDo = [this] { return isAnyTaskNotFinish(); }});

	auto &socket = the<GameSocket>();
	socket.on<PlayerTasks>([this](const PlayerTasks &list) { onTaskList(list); });
	socket.on<TaskAccepted>([this](const TaskAccepted &reply) { onTaskAccepted(reply); });
	socket.on<TaskDelivered>([this](const TaskDelivered &reply) { onTaskDelivered(reply); });

	socket.on<EverydayTaskList>([this](const EverydayTaskList &list) {
		everydayTasks = list.everyday_task_info;
		the<Event>().Trigger(ON_REQUEST_EVERYDAY_TASK_LIST);
	});
	socket.on<EverydayTasksLeft>([this](const EverydayTasksLeft &state) {
		hasUnfinishedEverydayTask = state.flag == 1;
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});
	socket.on<EverydayTaskRewardClaimed>([this](const EverydayTaskRewardClaimed &reply) { onEverydayReward(reply); });
}

bool TaskController::isAnyTaskNotFinish() const
{
	return hasUnfinishedEverydayTask || the<RewardController>().getGiftCounts().target_reward_num > 0;
}

void TaskController::queryTaskInfo()
{
	isFirstListPending = true;
	the<GameSocket>().send(RequestPlayerTasks{});
	the<GameSocket>().send(RequestEverydayTasks{});
	the<GameSocket>().send(RequestEverydayTasksLeft{});
}

void TaskController::queryEverydayTaskInfo()
{
	the<GameSocket>().send(RequestEverydayTasks{});
}

void TaskController::acceptTask(int id)
{
	the<GameSocket>().sendUnlessRepeated(AcceptTask{id});
}

void TaskController::deliverTask(int id)
{
	the<GameSocket>().sendUnlessRepeated(DeliverTask{id});
}

// ---------------------------------------------------------------- messages of the server

void TaskController::onTaskList(const PlayerTasks &message)
{
	const Tasks oldTasks = std::exchange(tasks, {});
	for(auto *list : {&message.accepted_tasks, &message.acceptable_tasks})
		for(auto &task : *list)
			tasks[task.id] = task;
	if(message.next_main_task.id > 0)
		tasks.emplace(message.next_main_task.id, message.next_main_task);

	// Returns the first task whose status has changed in this way, or 0.
	const auto findChangedTask = [&](uint8_t oldStatus, uint8_t newStatus) {
		for(auto &[id, task] : tasks) {
			const auto oldTask = oldTasks.find(id);
			const bool hadOldStatus = oldTask != oldTasks.end() && oldTask->second.status == oldStatus;
			if(hadOldStatus && task.status == newStatus)
				return id;
		}
		return 0;
	};
	if(const int completedTask = findChangedTask(eAccepted, eDeliverable)) {
		taskToDeliver = completedTask;
		lastChangedTask = completedTask;
	}

	const bool hasAcceptedTask =
		std::any_of(tasks.begin(), tasks.end(), [](auto &entry) { return entry.second.status == eAccepted; });
	if(!hasAcceptedTask)
		lastAcceptedTask = 0;
	else if(const int newTask = findChangedTask(eAcceptable, eAccepted)) {
		lastAcceptedTask = newTask;
		lastChangedTask = newTask;
	}
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE);

	// The list requested at login never starts a walk, even if it comes late.
	const bool isFirstList = isFirstListPending;
	isFirstListPending = false;
	if(!isFirstList)
		check_find_path_for_acceptable_task();
}

void TaskController::onTaskAccepted(const TaskAccepted &reply)
{
	if(!reportResult(reply))
		return;
	playTaskEffect(ACCEPTED_EFFECT);

	const auto it = tasks.find(reply.id);
	if(it != tasks.end()) {
		it->second.status = eAccepted;
		lastAcceptedTask = reply.id;
		lastChangedTask = reply.id;
		the<Event>().Trigger(ON_TASK_ACCEPTED, it->second);
	}
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE);
}

void TaskController::onTaskDelivered(const TaskDelivered &reply)
{
	// Tutorials that begin after certain tasks.
	constexpr std::pair<int, int> GUIDES_AFTER_TASKS[] = {{43010102, GuideId::GUIDE_SKILL_2},
														  {43020104, GuideId::GUIDE_SACRED_WEAPON_7}};
	if(reportResult(reply)) {
		const auto it = tasks.find(reply.id);
		if(it != tasks.end())
			it->second.status = eDelivered;
		// Otherwise the hero would walk to the task's NPC again on the next return to town, and EliteDungeonUI wouldn't
		// reopen after a fight.
		if(taskToDeliver == reply.id)
			taskToDeliver = 0;

		playTaskEffect(DELIVERED_EFFECT);
		for(auto &[task, guide] : GUIDES_AFTER_TASKS)
			if(task == reply.id)
				the<GuideManager>().showGuide(guide);
	}
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE);
}

void TaskController::getEverydayTaskReward(int id)
{
	const auto it = std::ranges::find(everydayTasks, id, &DATA_EVERYDAY_TASK_ITEM::id);
	const bool isClaimed = it != everydayTasks.end() && it->reward_state == EverydayTaskState::DELIVERED;
	if(!isClaimed) // a claimed task stays in the list until the server has sent the new one
		the<GameSocket>().sendUnlessRepeated(ClaimEverydayTaskReward{id});
}

void TaskController::onEverydayReward(const EverydayTaskRewardClaimed &reply)
{
	if(!reportResult(reply))
		return;
	const auto it = std::ranges::find(everydayTasks, reply.id, &DATA_EVERYDAY_TASK_ITEM::id);
	if(it != everydayTasks.end())
		it->reward_state = EverydayTaskState::DELIVERED;
	queryEverydayTaskInfo();

	const EverydayTaskRow *row = the<TaskCfg>().getEverydayTaskById(reply.id);
	if(!row)
		return;
	RewardItems rewards = rewardsStrToRewardItems(row->rewards);
	const int exp = calcExp(row->base_exp.value_or(0), the<RoleController>().get_lv());
	if(exp > 0)
		rewards.emplace_back(RewardType::eExp, exp);
	showRewardMsg(rewards);
}

// ---------------------------------------------------------------- the active task

const DATA_TASK_ITEM *TaskController::findTask(int type, int status) const
{
	for(auto &[id, task] : tasks)
		if(task.status == status && the<TaskCfg>().get(id)->type == type)
			return &task;
	return nullptr;
}

// The tracker shows only one task. It is chosen in the order of these steps.
const DATA_TASK_ITEM *TaskController::getCurrentActiveTask() const
{
	for(auto &[id, task] : tasks)
		if(!the<TaskCfg>().get(id)) {
			cclog("no config for task %d", id);
			return nullptr;
		}

	for(const auto status : {eDeliverable, eAccepted, eAcceptable})
		if(const DATA_TASK_ITEM *mainTask = findTask(TaskType::eMainTask, status))
			return mainTask;

	for(const int id : {lastChangedTask, lastAcceptedTask}) {
		const auto it = tasks.find(id);
		if(it != tasks.end())
			return &it->second;
	}

	if(const DATA_TASK_ITEM *completedTask = findTask(TaskType::eBranchTask, eDeliverable))
		return completedTask;

	// A task that requires better equipment gives way to a new task.
	const DATA_TASK_ITEM *acceptedTask = findTask(TaskType::eBranchTask, eAccepted);
	const DATA_TASK_ITEM *newTask = findTask(TaskType::eBranchTask, eAcceptable);
	const bool requiresEquipment = acceptedTask && the<TaskCfg>().get(acceptedTask->id)->content.kind == "equip_level";
	if(acceptedTask && !(requiresEquipment && newTask))
		return acceptedTask;
	if(newTask)
		return newTask;

	return findTask(TaskType::eMainTask, eUnacceptable);
}

std::vector<const DATA_TASK_ITEM *> TaskController::getTasksByNpc(int npcId) const
{
	std::vector<const DATA_TASK_ITEM *> npcTasks;
	for(auto &[id, task] : tasks) {
		const TaskRow *row = the<TaskCfg>().get(id);
		if(!row)
			continue;
		const bool startsHere = row->start_npc == npcId && (task.status == eAcceptable || task.status == eAccepted);
		const bool endsHere = row->end_npc == npcId && task.status == eDeliverable;
		if(startsHere || endsHere)
			npcTasks.push_back(&task);
	}
	return npcTasks;
}

// ---------------------------------------------------------------- walking to a task

void TaskController::taskFindPath()
{
	if(const DATA_TASK_ITEM *task = getCurrentActiveTask())
		findPathByTask(task->id);
}

void TaskController::findPathByTask(int id)
{
	isFindingSweepTask = false;
	const auto it = tasks.find(id);
	const TaskRow *row = the<TaskCfg>().get(id);
	if(it == tasks.end() || !row)
		return;

	followedTask = id;
	switch(it->second.status) {
	case eAcceptable:
	case eUnacceptable: return walkToNpc(row->start_npc);
	case eAccepted: return leadToTaskGoal(it->second, *row);
	case eDeliverable:
		if(row->content.kind == "equip_level")
			deliverTask(id);
		return walkToNpc(row->end_npc);
	default: return;
	}
}

void TaskController::leadToTaskGoal(DATA_TASK_ITEM &task, const TaskRow &row)
{
	const TaskContent &goal = row.content;
	if(goal.kind == "finish_barrier") {
		const int barrier = goal.a, requiredVictories = goal.b;
		isFindingSweepTask = row.type == TaskType::eBranchTask && requiredVictories > 1;
		if(the<Game>().isTown())
			the<Campaign>().leadPlayerToBarrier(barrier);
		return;
	}
	if(goal.kind == "equip_level") {
		the<Screens>().show("EquipUI", {.number = EquipTab::UpgradeQuality});
		return;
	}
	if(!goal.kind.empty())
		return;

	// The task only requires a talk, so it can be handed in now.
	task.status = eDeliverable;
	taskToDeliver = task.id;
	lastChangedTask = task.id;
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE);
	findPathByTask(task.id);
}

void TaskController::walkToNpc(int npcId)
{
	const NpcRow *row = the<NpcCfg>().get(npcId);
	MainRole *hero = the<Game>().getMainRole();
	if(!row || !hero)
		return;

	const bool isInSameScene = row->scene == sceneRowId(the<Game>().getSceneID());
	if(isInSameScene)
		return hero->path.autoFindPath({.scene = row->scene, .npcid = ObjId(npcId)});

	const SceneRow *scene = the<SceneCfg>().get(row->scene);
	if(!scene || scene->sceneType != SceneType::stTown)
		return ccerr("[AutoFindPath]: attemp to find a scene %d which is not stTown", row->scene);
	hero->path.autoFindPath({.autoFindPathType = AutoFindPathType::eScene, .scene = row->scene});
}

void TaskController::walkToFollowedTask()
{
	if(followedTask)
		findPathByTask(followedTask);
	else
		taskFindPath();
}

void TaskController::resumeInterruptedWalk()
{
	const bool wasInterrupted = isWalkInterrupted;
	isWalkInterrupted = false;
	if(wasInterrupted && followedTask)
		the<Scheduler>().delayCall([task = followedTask] { the<TaskController>().findPathByTask(task); },
								   SCREEN_CLOSE_SECONDS);
}

void TaskController::check_find_path_for_acceptable_task()
{
	// Don't walk in these cases:
	// - The tasks arrived at login or after a fight, before the hero is in town. The player decides where to go.
	// - A new game function is being presented, or its tutorial guides the player.
	if(!the<SceneEntry>().isInTown() || the<OpenFunction>().isShowingOpenFunction() ||
	   the<GuideManager>().isTeachingFeature())
		return;
	the<Turns>().enqueue(Turns::errand, [this] {
		const Tasks tasksNow = tasks; // a walk may change the list
		for(auto &[id, task] : tasksNow) {
			const TaskRow *row = the<TaskCfg>().get(id);
			const bool isMainTask = row && row->type == TaskType::eMainTask;
			if(isMainTask && task.status == eAcceptable)
				findPathByTask(id);
		}
	});
}

void TaskController::goDeliverTask()
{
	the<Turns>().enqueue(Turns::delivery, [this] {
		if(!taskToDeliver || the<GuideManager>().getCurGuideInfo().guide)
			return;

		EliteDungeonUI::closeDlg(); // It was reopened after the fight, before the server reported the completed task.
		the<Turns>().removeEntries(Turns::errand); // The walk to the next task has to wait until this one is handed in.
		const int completedTask = taskToDeliver;
		taskToDeliver = 0;
		findPathByTask(completedTask);
	});
}
