#pragma once
#include "core/Event.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_30.h"
#include <map>

struct PathGoal;
struct TaskRow;

// The player's tasks, and the way to whatever the next one needs: whoever gives it or takes it back, the portal to its
// barrier, a screen.
class TaskController {
public:
	using Tasks = std::map<int, DATA_TASK_ITEM>; // by id
	static constexpr double A_MOMENT = 0.1; // seconds, until the screen before is gone

	void start();
	void queryTaskInfo();
	void acceptTask(int id);
	void deliverTask(int id);

	const Tasks &getCurrentTasks() const { return tasks; }
	const DATA_TASK_ITEM *getCurrentActiveTask() const; // that the tracker shows; null for none
	std::vector<const DATA_TASK_ITEM *> getTasksByNpc(int npc) const; // that he gives, or takes back

	// Walking there
	void taskFindPath(); // for the active one
	void findPathByTask(int id);
	int getCurFindingPathTask() const { return pathTask; } // 0 for none
	void setCurFindingPathTask(int id) { pathTask = id; }
	void continuePath(); // of the task that he follows, or of the one that is active
	void resumePathLater() { resumes = true; } // a demon has come between
	void resumePath(); // if one has
	// He sets out when it is their turn.
	void check_find_path_for_acceptable_task();
	bool isCompleteNewTask() const { return toDeliver != 0; } // since he was last told
	void goDeliverTask(); // to whom he has to tell, unless a guide leads him
	// He is on the way to a barrier that a task wants more than once: its list hints at sweeping.
	void set_finding_sweep_task_state(bool to) { findsSweep = to; }
	bool is_finding_sweep_task() const { return findsSweep; }

	// Everyday tasks
	void queryEverydayTaskInfo();
	void getEverydayTaskReward(int id);
	const std::vector<DATA_EVERYDAY_TASK_ITEM> &getEverydayTaskInfo() const { return everyday; }
	bool isAnyTaskNotFinish() const; // or a growth target's reward waits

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
	bool arrives = false; // and hasn't heard yet what there is to do
	std::vector<DATA_EVERYDAY_TASK_ITEM> everyday;
};

inline constexpr EventName<> ON_TASK_STATUS_CHANGE{"ON_TASK_STATUS_CHANGE"};
inline constexpr EventName<const DATA_TASK_ITEM &> ON_TASK_ACCEPTED{"ON_TASK_ACCEPTED"};
inline constexpr EventName<> ON_REQUEST_EVERYDAY_TASK_LIST{"ON_REQUEST_EVERYDAY_TASK_LIST"};
