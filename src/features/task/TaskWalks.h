#pragma once

class TaskList;

// Leads the hero to what a task needs next: its NPC, the portal to its barrier, or a screen.
class TaskWalks {
public:
	explicit TaskWalks(TaskList &tasks) : tasks(tasks) {}

	void walkToActiveTask(); // the task that the tracker shows
	void walkToTask(int id);
	void walkToFollowedTask(); // walks to the active task if there is no followed one
	int getFollowedTask() const { return followedTask; }
	void setFollowedTask(int id) { followedTask = id; }

	void markInterrupted() { isInterrupted = true; }
	void resumeInterruptedWalk();

	// These two walks start later if something else is being shown to the player (see Turns).
	void walkToNewMainTask(); // to the NPC who offers it
	void walkToDelivery(); // to the NPC of the completed task, unless a tutorial is running

	void onTaskCompleted(int id) { taskToDeliver = id; }
	void onTaskDelivered(int id);
	bool isDeliveryDue() const { return taskToDeliver != 0; }

	void setRepeatingBarrier(bool isRepeating) { isRepeatingBarrier = isRepeating; }
	bool isForRepeatedBarrier() const { return isRepeatingBarrier; }

private:
	void completeTalkTask(int id);

	TaskList &tasks;
	// The ids are 0 for none.
	int followedTask = 0; // the hero walks to this task, or has done so last
	int taskToDeliver = 0; // this task is completed, and the hero hasn't walked to its NPC yet
	bool isRepeatingBarrier = false; // the hero walks to a barrier that a task requires several times
	bool isInterrupted = false;
};
