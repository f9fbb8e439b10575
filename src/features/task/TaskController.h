#pragma once
#include "core/Event.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_30.h"
#include <map>

struct PathGoal;
struct TaskRow;

// The player's tasks. Also leads the hero to what a task needs next: its NPC, the portal to its barrier, or a screen.
class TaskController {
public:
	using Tasks = std::map<int, DATA_TASK_ITEM>; // by id
	static constexpr double A_MOMENT = 0.1; // seconds until the previous screen has closed

	void start();
	void queryTaskInfo();
	void acceptTask(int id);
	void deliverTask(int id);

	const Tasks &getCurrentTasks() const { return tasks; }
	const DATA_TASK_ITEM *getCurrentActiveTask() const; // the task in the tracker; null for none
	// tasks that can be taken from this NPC or handed in there
	std::vector<const DATA_TASK_ITEM *> getTasksByNpc(int npc) const;

	// Walking to a task
	void taskFindPath(); // walks to the active task
	void findPathByTask(int id);
	int getCurFindingPathTask() const { return pathTask; } // 0 for none
	void setCurFindingPathTask(int id) { pathTask = id; }
	void continuePath(); // or to the active task, if the hero isn't following one
	void resumePathLater() { resumes = true; } // a demon's screen has interrupted the walk
	void resumePath();
	// This walk, and that of goDeliverTask(), start as soon as `Turns` permits it.
	void check_find_path_for_acceptable_task();
	bool isCompleteNewTask() const { return toDeliver != 0; } // a completed task waits to be handed in
	void goDeliverTask(); // walks to the NPC of the completed task, unless a tutorial is running
	// Whether the hero is on the way to a barrier that a task requires several times. The barrier's screen then
	// recommends sweeping.
	void set_finding_sweep_task_state(bool to) { findsSweep = to; }
	bool is_finding_sweep_task() const { return findsSweep; }

	// Everyday tasks
	void queryEverydayTaskInfo();
	void getEverydayTaskReward(int id);
	const std::vector<DATA_EVERYDAY_TASK_ITEM> &getEverydayTaskInfo() const { return everyday; }
	bool isAnyTaskNotFinish() const; // also true if a growth target's reward can be claimed

private:
	void onTasks(const SCMD30000 &told);
	void onAccepted(const SCMD30001 &reply);
	void onDelivered(const SCMD30002 &reply);
	void onEverydayReward(const SCMD13235 &reply);
	void walkForContent(DATA_TASK_ITEM &task, const TaskRow &row);
	void walkToNpc(int npc);

	Tasks tasks;
	int pathTask = 0, toDeliver = 0, lastAccepted = 0, lastChanged = 0;
	bool findsSweep = false, resumes = false, anyUnfinished = false;
	bool arrives = false; // The task list requested at login hasn't been received yet.
	std::vector<DATA_EVERYDAY_TASK_ITEM> everyday;
};

inline constexpr EventName<> ON_TASK_STATUS_CHANGE{"ON_TASK_STATUS_CHANGE"};
inline constexpr EventName<const DATA_TASK_ITEM &> ON_TASK_ACCEPTED{"ON_TASK_ACCEPTED"};
inline constexpr EventName<> ON_REQUEST_EVERYDAY_TASK_LIST{"ON_REQUEST_EVERYDAY_TASK_LIST"};
