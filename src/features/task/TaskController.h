#pragma once
#include "core/Event.h"
#include "features/task/EverydayTasks.h"
#include "features/task/TaskList.h"
#include "features/task/TaskWalks.h"

// What other features use of the player's tasks. The controller itself accepts and delivers the tasks of the story.
class TaskController {
public:
	static constexpr double SCREEN_CLOSE_SECONDS = 0.1; // delay before a walk that begins when a screen closes

	void start();
	void queryTaskInfo(); // requests the tasks of the story and the everyday tasks
	void acceptTask(int id);
	void deliverTask(int id);

	const TaskList::Tasks &getCurrentTasks() const { return tasks.getAll(); }
	const DATA_TASK_ITEM *getCurrentActiveTask() const { return tasks.chooseForTracker(); } // null for none
	std::vector<const DATA_TASK_ITEM *> getTasksByNpc(int npcId) const { return tasks.findByNpc(npcId); }
	// Whether the task button shows a badge: for an unfinished everyday task, or for an unclaimed reward of a growth
	// target, because the task screen shows those targets, too.
	bool isAnyTaskNotFinish() const;

	// ---- Everyday tasks
	void queryEverydayTaskInfo() { everydayTasks.requestList(); }
	void getEverydayTaskReward(int id) { everydayTasks.claimReward(id); } // asks the server to grant the reward
	const std::vector<DATA_EVERYDAY_TASK_ITEM> &getEverydayTaskInfo() const { return everydayTasks.getAll(); }

	// ---- Walking to a task
	void taskFindPath() { walks.walkToActiveTask(); }
	void findPathByTask(int id) { walks.walkToTask(id); }
	int getCurFindingPathTask() const { return walks.getFollowedTask(); } // 0 for none
	void setCurFindingPathTask(int id) { walks.setFollowedTask(id); }
	void walkToFollowedTask() { walks.walkToFollowedTask(); }
	void markWalkInterrupted() { walks.markInterrupted(); } // to be called if DemonUI interrupts the walk
	void resumeInterruptedWalk() { walks.resumeInterruptedWalk(); }
	void check_find_path_for_acceptable_task() { walks.walkToNewMainTask(); }
	void goDeliverTask() { walks.walkToDelivery(); }
	// Whether the hero still has to walk to the NPC of a completed task. EliteDungeonUI doesn't reopen after a fight
	// then.
	bool isCompleteNewTask() const { return walks.isDeliveryDue(); }
	// Whether the hero is on the way to a barrier that a task requires several times. The barrier's screen then
	// recommends sweeping.
	void set_finding_sweep_task_state(bool isFinding) { walks.setRepeatingBarrier(isFinding); }
	bool is_finding_sweep_task() const { return walks.isForRepeatedBarrier(); }

private:
	void onTaskList(const PlayerTasks &message);
	void onTaskAccepted(const TaskAccepted &reply);
	void onTaskDelivered(const TaskDelivered &reply);

	TaskList tasks; // of the story
	bool isFirstListPending = false; // The task list requested at login hasn't been received yet.
	TaskWalks walks{tasks};
	EverydayTasks everydayTasks;
};

inline constexpr EventName<> ON_TASK_STATUS_CHANGE{"ON_TASK_STATUS_CHANGE"};
inline constexpr EventName<const DATA_TASK_ITEM &> ON_TASK_ACCEPTED{"ON_TASK_ACCEPTED"};
inline constexpr EventName<> ON_REQUEST_EVERYDAY_TASK_LIST{"ON_REQUEST_EVERYDAY_TASK_LIST"}; // the list has arrived
