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

// The tracker shows only one task. A task whose type and status come earlier in this list has priority.
constexpr struct {
	int type;
	uint8_t status;
} ORDER[] = {{TaskType::eMainTask, eDeliverable}, {TaskType::eMainTask, eAccepted},
			 {TaskType::eMainTask, eAcceptable},  {TaskType::eBranchTask, eDeliverable},
			 {TaskType::eBranchTask, eAccepted},  {TaskType::eBranchTask, eAcceptable},
			 {TaskType::eMainTask, eUnacceptable}};
constexpr int MAIN_ONES = 3, BRANCH_ACCEPTED = 4, BRANCH_ACCEPTABLE = 5;
}

void TaskController::start()
{
	the<Screens>().registerScreen<TaskUI>();
	the<Functions>().registerCallbacks(FunctionIDS::Task, {.anythingToDo = [this] { return isAnyTaskNotFinish(); }});
	auto &socket = the<GameSocket>();
	socket.on<SCMD30000>([this](const SCMD30000 &told) { onTaskList(told); });
	socket.on<SCMD30001>([this](const SCMD30001 &reply) { onTaskAccepted(reply); });
	socket.on<SCMD30002>([this](const SCMD30002 &reply) { onTaskDelivered(reply); });
	socket.on<SCMD13233>([this](const SCMD13233 &told) {
		everydayTasks = told.everyday_task_info;
		the<Event>().Trigger(ON_REQUEST_EVERYDAY_TASK_LIST);
	});
	socket.on<SCMD13234>([this](const SCMD13234 &told) {
		hasUnfinishedTask = told.flag == 1;
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});
	socket.on<SCMD13235>([this](const SCMD13235 &reply) { onEverydayReward(reply); });
}

bool TaskController::isAnyTaskNotFinish() const
{
	return hasUnfinishedTask || the<RewardController>().getGiftCounts().target_reward_num > 0;
}

void TaskController::queryTaskInfo()
{
	isFirstListPending = true;
	the<GameSocket>().send(CCMD30000{});
	the<GameSocket>().send(CCMD13233{});
	the<GameSocket>().send(CCMD13234{});
}

void TaskController::queryEverydayTaskInfo()
{
	the<GameSocket>().send(CCMD13233{});
}

void TaskController::acceptTask(int id)
{
	the<GameSocket>().sendUnlessRepeated(CCMD30001{id});
}

void TaskController::deliverTask(int id)
{
	the<GameSocket>().sendUnlessRepeated(CCMD30002{id});
}

// ---------------------------------------------------------------- messages of the server

void TaskController::onTaskList(const SCMD30000 &message)
{
	const Tasks before = std::exchange(tasks, {});
	for(auto *list : {&message.accepted_tasks, &message.acceptable_tasks})
		for(auto &task : *list)
			tasks[task.id] = task;
	if(message.next_main_task.id > 0)
		tasks.emplace(message.next_main_task.id, message.next_main_task);
	const auto changed = [&](uint8_t from, uint8_t to) {
		const auto it = std::find_if(tasks.begin(), tasks.end(), [&](auto &entry) {
			const auto old = before.find(entry.first);
			return entry.second.status == to && old != before.end() && old->second.status == from;
		});
		return it == tasks.end() ? 0 : it->first;
	};
	if(const int done = changed(eAccepted, eDeliverable))
		taskToDeliver = lastChangedTask = done;
	if(std::none_of(tasks.begin(), tasks.end(), [](auto &entry) { return entry.second.status == eAccepted; }))
		lastAcceptedTask = 0;
	else if(const int taken = changed(eAcceptable, eAccepted))
		lastAcceptedTask = lastChangedTask = taken;
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE);
	// The list requested at login never starts a walk, even if it comes late.
	if(!std::exchange(isFirstListPending, false))
		check_find_path_for_acceptable_task();
}

void TaskController::onTaskAccepted(const SCMD30001 &reply)
{
	if(!reportResult(reply))
		return;
	playTaskEffect(ACCEPTED_EFFECT);
	if(const auto it = tasks.find(reply.id); it != tasks.end()) {
		it->second.status = eAccepted;
		lastAcceptedTask = lastChangedTask = reply.id;
		the<Event>().Trigger(ON_TASK_ACCEPTED, it->second);
	}
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE);
}

void TaskController::onTaskDelivered(const SCMD30002 &reply)
{
	constexpr std::pair<int, int> GUIDES[] = {{43010102, GuideId::GUIDE_SKILL_2},
											  {43020104, GuideId::GUIDE_SACRED_WEAPON_7}};
	if(reportResult(reply)) {
		if(const auto it = tasks.find(reply.id); it != tasks.end())
			it->second.status = eDelivered;
		// Otherwise the hero would walk to the task's NPC again on the next return to town, and EliteDungeonUI wouldn't
		// reopen after a fight.
		if(taskToDeliver == reply.id)
			taskToDeliver = 0;
		playTaskEffect(DELIVERED_EFFECT);
		for(auto &[task, guide] : GUIDES)
			if(task == reply.id)
				the<GuideManager>().showGuide(guide);
	}
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE);
}

void TaskController::getEverydayTaskReward(int id)
{
	const auto it = std::ranges::find(everydayTasks, id, &DATA_EVERYDAY_TASK_ITEM::id);
	// Don't claim a reward again while the new list is on its way.
	if(it == everydayTasks.end() || it->reward_state != EverydayTaskState::DELIVERED)
		the<GameSocket>().sendUnlessRepeated(CCMD13235{id});
}

void TaskController::onEverydayReward(const SCMD13235 &reply)
{
	if(!reportResult(reply))
		return;
	if(const auto it = std::ranges::find(everydayTasks, reply.id, &DATA_EVERYDAY_TASK_ITEM::id);
	   it != everydayTasks.end())
		it->reward_state = EverydayTaskState::DELIVERED;
	queryEverydayTaskInfo();
	const EverydayTaskRow *row = the<TaskCfg>().getEverydayTaskById(reply.id);
	if(!row)
		return;
	RewardItems rewards = rewardsStrToRewardItems(row->rewards);
	if(const int exp = calcExp(row->base_exp.value_or(0), the<RoleController>().get_lv()); exp > 0)
		rewards.emplace_back(RewardType::eExp, exp);
	showRewardMsg(rewards);
}

// ---------------------------------------------------------------- the active task

const DATA_TASK_ITEM *TaskController::getCurrentActiveTask() const
{
	const DATA_TASK_ITEM *first[std::size(ORDER)] = {};
	for(auto &[id, task] : tasks) {
		const TaskRow *row = the<TaskCfg>().get(id);
		if(!row) {
			cclog("no config for task %d", id);
			return nullptr;
		}
		for(size_t i = 0; i < std::size(ORDER); i++)
			if(!first[i] && ORDER[i].type == row->type && ORDER[i].status == task.status)
				first[i] = &task;
	}
	if(first[BRANCH_ACCEPTED] && first[BRANCH_ACCEPTABLE] &&
	   the<TaskCfg>().get(first[BRANCH_ACCEPTED]->id)->content.kind == "equip_level")
		first[BRANCH_ACCEPTED] = nullptr;
	const auto listed = [&](int id) {
		const auto it = tasks.find(id);
		return it == tasks.end() ? nullptr : &it->second;
	};
	for(size_t i = 0; i < std::size(ORDER); i++) {
		if(i == MAIN_ONES)
			for(int id : {lastChangedTask, lastAcceptedTask})
				if(const DATA_TASK_ITEM *task = listed(id))
					return task;
		if(first[i])
			return first[i];
	}
	return nullptr;
}

std::vector<const DATA_TASK_ITEM *> TaskController::getTasksByNpc(int npcId) const
{
	std::vector<const DATA_TASK_ITEM *> npcTasks;
	for(auto &[id, task] : tasks) {
		const TaskRow *row = the<TaskCfg>().get(id);
		const bool gives = row && row->start_npc == npcId && (task.status == eAcceptable || task.status == eAccepted);
		if(gives || (row && row->end_npc == npcId && task.status == eDeliverable))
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
	const TaskContent &wanted = row.content;
	if(wanted.kind == "finish_barrier") {
		isFindingSweepTask = row.type == TaskType::eBranchTask && wanted.b > 1;
		if(the<Game>().isTown())
			the<Campaign>().leadPlayerToBarrier(wanted.a);
		return;
	}
	if(wanted.kind == "equip_level") {
		the<Screens>().show("EquipUI", {.number = EquipTab::UpgradeQuality});
		return;
	}
	if(!wanted.kind.empty())
		return;
	// The task only requires a talk, so it can be handed in now.
	task.status = eDeliverable;
	taskToDeliver = lastChangedTask = task.id;
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE);
	findPathByTask(task.id);
}

void TaskController::walkToNpc(int npcId)
{
	const NpcRow *row = the<NpcCfg>().get(npcId);
	MainRole *hero = the<Game>().getMainRole();
	if(!row || !hero)
		return;
	if(row->scene == sceneRowId(the<Game>().getSceneID()))
		return hero->path.autoFindPath({.scene = row->scene, .npcid = ObjId(npcId)});
	const SceneRow *scene = the<SceneCfg>().get(row->scene);
	if(!scene || scene->sceneType != SceneType::stTown)
		return ccerr("[AutoFindPath]: attemp to find a scene %d which is not stTown", row->scene);
	hero->path.autoFindPath({.autoFindPathType = AutoFindPathType::eScene, .scene = row->scene});
}

void TaskController::walkToFollowedTask()
{
	followedTask ? findPathByTask(followedTask) : taskFindPath();
}

void TaskController::resumeInterruptedWalk()
{
	if(std::exchange(isWalkInterrupted, false) && followedTask)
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
		for(auto &[id, task] : Tasks(tasks))
			if(const TaskRow *row = the<TaskCfg>().get(id);
			   row && row->type == TaskType::eMainTask && task.status == eAcceptable)
				findPathByTask(id);
	});
}

void TaskController::goDeliverTask()
{
	the<Turns>().enqueue(Turns::delivery, [this] {
		if(!taskToDeliver || the<GuideManager>().getCurGuideInfo().guide)
			return;
		EliteDungeonUI::closeDlg(); // It was reopened after the fight, before the server reported the completed task.
		the<Turns>().removeEntries(Turns::errand); // The walk to the next task has to wait until this one is handed in.
		findPathByTask(std::exchange(taskToDeliver, 0));
	});
}
