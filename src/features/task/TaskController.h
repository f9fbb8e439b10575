#pragma once
#include "core/Event.h"
#include "features/task/TaskList.h"
#include "net/messages/pt_13.h"

// The player's tasks. Also leads the hero to what a task needs next: its NPC, the portal to its barrier, or a screen.
class TaskController {
public:
	static constexpr double SCREEN_CLOSE_SECONDS = 0.1; // delay before a walk that begins when a screen closes

	void start();
	void queryTaskInfo();
	void acceptTask(int id);
	void deliverTask(int id);

	const TaskList::Tasks &getCurrentTasks() const { return tasks.getAll(); }
	const DATA_TASK_ITEM *getCurrentActiveTask() const { return tasks.chooseForTracker(); } // null for none
	std::vector<const DATA_TASK_ITEM *> getTasksByNpc(int npcId) const { return tasks.findByNpc(npcId); }

	// ---- Everyday tasks
	void queryEverydayTaskInfo();
	void getEverydayTaskReward(int id);
	const std::vector<DATA_EVERYDAY_TASK_ITEM> &getEverydayTaskInfo() const { return everydayTasks; }
	bool isAnyTaskNotFinish() const; // true for an unfinished everyday task or an unclaimed reward of a growth target

	// ---- Walking to a task, in TaskWalks.cpp
	void taskFindPath(); // walks to the active task
	void findPathByTask(int id);
	int getCurFindingPathTask() const { return followedTask; } // 0 for none
	void setCurFindingPathTask(int id) { followedTask = id; }
	void walkToFollowedTask(); // walks to the active task if there is no followed one
	void markWalkInterrupted() { isWalkInterrupted = true; } // to be called if DemonUI interrupts the walk
	void resumeInterruptedWalk();
	// Walks to the NPC who has a new main task. If something else is being shown to the player, this walk and that of
	// goDeliverTask() start afterwards (see Turns).
	void check_find_path_for_acceptable_task();
	bool isCompleteNewTask() const { return taskToDeliver != 0; } // a completed task waits to be handed in
	void goDeliverTask(); // walks to the NPC of the completed task, unless a tutorial is running
	// Whether the hero is on the way to a barrier that a task requires several times. The barrier's screen then
	// recommends sweeping.
	void set_finding_sweep_task_state(bool isFinding) { isFindingSweepTask = isFinding; }
	bool is_finding_sweep_task() const { return isFindingSweepTask; }

private:
	void onTaskList(const PlayerTasks &message);
	void onTaskAccepted(const TaskAccepted &reply);
	void onTaskDelivered(const TaskDelivered &reply);
	void onEverydayReward(const EverydayTaskRewardClaimed &reply);
	void completeTalkTask(int id);

	TaskList tasks;
	bool isFirstListPending = false; // The task list requested at login hasn't been received yet.
	std::vector<DATA_EVERYDAY_TASK_ITEM> everydayTasks;
	bool hasUnfinishedEverydayTask = false;

	// The state of the walk. The ids are 0 for none.
	int followedTask = 0; // the hero walks to this task, or has done so last
	int taskToDeliver = 0; // this task is completed, and the hero hasn't walked to its NPC yet
	bool isFindingSweepTask = false, isWalkInterrupted = false;
};

inline constexpr EventName<> ON_TASK_STATUS_CHANGE{"ON_TASK_STATUS_CHANGE"};
inline constexpr EventName<const DATA_TASK_ITEM &> ON_TASK_ACCEPTED{"ON_TASK_ACCEPTED"};
inline constexpr EventName<> ON_REQUEST_EVERYDAY_TASK_LIST{"ON_REQUEST_EVERYDAY_TASK_LIST"};
