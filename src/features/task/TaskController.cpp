/*
 * Passes the player's task requests to the server and applies the replies to `tasks`, then tells
 * the rest of the game through events. `walks` is informed of finished tasks and new lists, so
 * that the hero can set off for the next main task. Everyday tasks have their own handlers and are
 * only started and queried from here.
 */
#include "features/task/TaskController.h"
#include "battle/show/SceneEffect.h"
#include "engine/Theatre.h"
#include "features/guide/GuideManager.h"
#include "features/reward/RewardController.h"
#include "features/task/TaskUI.h"
#include "net/GameSocket.h"
#include "ui/Functions.h"
#include "ui/NodeTools.h"
#include "ui/Replies.h"
#include "ui/Screens.h"
#include "ui/Turns.h"

namespace {
constexpr int ACCEPTED_EFFECT = 29, DELIVERED_EFFECT = 30;

// The effect is created when its turn comes, not when it is enqueued, so it is placed on the stage
// of that moment.
void playTaskEffect(int effectId)
{
	the<Turns>().enqueueAnnouncement(Turns::task, [=] {
		const auto effect = SceneEffect::create(effectId);
		placeInMiddle(*effect);
		the<Theatre>().stage()->add(effect, LayerOrder::eULTips);
		return effect;
	});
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
	everydayTasks.start();
}

void TaskController::queryTaskInfo()
{
	// Set before the request, and cleared by the next list to arrive. That list updates the tasks
	// without a walk; the lists after it may start one.
	isFirstListPending = true;
	the<GameSocket>().send(RequestPlayerTasks{});
	everydayTasks.requestList();
	everydayTasks.requestUnfinishedState();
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
	// A result of 0 means that the new list completed no task.
	if(const int completedTask = tasks.replace(message))
		walks.onTaskCompleted(completedTask);
	// The list must be stored by now: NpcDialog answers this event by asking for its NPC's tasks
	// again.
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE);

	// The list requested at login never starts a walk, even if it comes late.
	const bool isFirstList = isFirstListPending;
	isFirstListPending = false;
	if(!isFirstList)
		walks.walkToNewMainTask();
}

void TaskController::onTaskAccepted(const TaskAccepted &reply)
{
	if(!reportResult(reply))
		return;
	playTaskEffect(ACCEPTED_EFFECT);

	if(const DATA_TASK_ITEM *task = tasks.find(reply.id)) {
		tasks.markAccepted(reply.id);
		// Comes before the status event because NpcDialog starts closing here and then ignores
		// status changes. In the reverse order it would first choose and show a task again.
		the<Event>().Trigger(ON_TASK_ACCEPTED, *task);
	}
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE);
}

void TaskController::onTaskDelivered(const TaskDelivered &reply)
{
	if(reportResult(reply)) {
		// The task may have left the list already, but the walk, the effect and the tutorial still
		// follow.
		if(tasks.find(reply.id))
			tasks.markDelivered(reply.id);
		walks.onTaskDelivered(reply.id);

		playTaskEffect(DELIVERED_EFFECT);
		showGuideAfterTask(reply.id);
	}
	the<Event>().Trigger(ON_TASK_STATUS_CHANGE); // also after a refusal
}

bool TaskController::isAnyTaskNotFinish() const
{
	// Looks at everyday tasks and claimable target rewards only; the tasks in `tasks` don't count.
	return everydayTasks.isAnyUnfinished() || the<RewardController>().getGiftCounts().target_reward_num > 0;
}
