#include "features/task/TaskController.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/TaskCfg.h"
#include "engine/Theatre.h"
#include "features/guide/GuideManager.h"
#include "features/reward/RewardController.h"
#include "features/role/RoleController.h"
#include "features/task/TaskUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"
#include "ui/Turns.h"

namespace {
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

void showEverydayRewards(const EverydayTaskRow &row)
{
	RewardItems rewards = rewardsStrToRewardItems(row.rewards);
	const int exp = calcExp(row.base_exp.value_or(0), the<RoleController>().get_lv());
	if(exp > 0)
		rewards.emplace_back(RewardType::eExp, exp);
	showRewardMsg(rewards);
}

// Starts the tutorial that follows this task, if there is one.
void showGuideAfterTask(int deliveredTask)
{
	constexpr std::pair<int, int> GUIDES_AFTER_TASKS[] = {{43010102, GuideId::GUIDE_SKILL_2},
														  {43020104, GuideId::GUIDE_SACRED_WEAPON_7}};
	for(auto &[task, guide] : GUIDES_AFTER_TASKS)
		if(task == deliveredTask)
			the<GuideManager>().showGuide(guide);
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

void TaskController::queryTaskInfo()
{
	isFirstListPending = true;
	the<GameSocket>().send(RequestPlayerTasks{});
	the<GameSocket>().send(RequestEverydayTasks{});
	the<GameSocket>().send(RequestEverydayTasksLeft{});
}

void TaskController::acceptTask(int id)
{
	the<GameSocket>().sendUnlessRepeated(AcceptTask{id});
}

void TaskController::deliverTask(int id)
{
	the<GameSocket>().sendUnlessRepeated(DeliverTask{id});
}

void TaskController::onTaskList(const PlayerTasks &message)
{
	if(const int completedTask = tasks.replace(message))
		taskToDeliver = completedTask;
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

	if(const DATA_TASK_ITEM *task = tasks.find(reply.id)) {
		tasks.markAccepted(reply.id);
		the<Event>().Trigger(ON_TASK_ACCEPTED, *task);
	}
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE);
}

void TaskController::onTaskDelivered(const TaskDelivered &reply)
{
	if(reportResult(reply)) {
		if(tasks.find(reply.id))
			tasks.markDelivered(reply.id);
		// Otherwise the hero would walk to the task's NPC again on the next return to town, and EliteDungeonUI wouldn't
		// reopen after a fight.
		if(taskToDeliver == reply.id)
			taskToDeliver = 0;

		playTaskEffect(DELIVERED_EFFECT);
		showGuideAfterTask(reply.id);
	}
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE); // also after a refusal
}

// ---------------------------------------------------------------- everyday tasks

bool TaskController::isAnyTaskNotFinish() const
{
	return hasUnfinishedEverydayTask || the<RewardController>().getGiftCounts().target_reward_num > 0;
}

void TaskController::queryEverydayTaskInfo()
{
	the<GameSocket>().send(RequestEverydayTasks{});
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

	if(const EverydayTaskRow *row = the<TaskCfg>().getEverydayTaskById(reply.id))
		showEverydayRewards(*row);
}
