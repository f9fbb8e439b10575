/*
 * Keeps the tasks of the last server list in a map ordered by id and picks the one that the
 * tracker shows. A new list replaces the old one completely, and the two are compared to learn
 * which task was completed or accepted in between. Until the next list, the mark functions change
 * a status locally and, except for a delivery, record the id as the last change, which the
 * tracker's choice reads. Pointers that are handed out point into the map, so they dangle after
 * the next replace().
 */
#include "features/task/TaskList.h"
#include "config/tables/TaskCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include <algorithm>
#include <utility>

namespace {
using enum TaskStatus::Value;

TaskList::Tasks readTasks(const PlayerTasks &message)
{
	TaskList::Tasks tasks;
	for(auto *list : {&message.accepted_tasks, &message.acceptable_tasks})
		for(auto &task : *list)
			tasks[task.id] = task;

	// An id of 0 means that there is no next main task. emplace() keeps an entry that one of the
	// two lists has already supplied.
	const bool hasNextMainTask = message.next_main_task.id > 0;
	if(hasNextMainTask)
		tasks.emplace(message.next_main_task.id, message.next_main_task);
	return tasks;
}

// Returns the first task whose status has changed in this way, or 0.
int findChangedTask(const TaskList::Tasks &oldTasks, const TaskList::Tasks &newTasks, uint8_t oldStatus,
					uint8_t newStatus)
{
	for(auto &[id, task] : newTasks) {
		// A task that is missing from the old list doesn't count as changed, so the very first
		// list reports nothing.
		const auto oldTask = oldTasks.find(id);
		const bool hadOldStatus = oldTask != oldTasks.end() && oldTask->second.status == oldStatus;
		if(hadOldStatus && task.status == newStatus)
			return id;
	}
	return 0;
}

bool requiresBetterEquipment(const DATA_TASK_ITEM &task)
{
	return the<TaskCfg>().get(task.id)->content.kind == "equip_level";
}
}

int TaskList::replace(const PlayerTasks &message)
{
	const Tasks oldTasks = std::exchange(tasks, readTasks(message));

	const int completedTask = findChangedTask(oldTasks, tasks, eAccepted, eDeliverable);
	if(completedTask)
		lastChangedTask = completedTask;

	const bool hasAcceptedTask =
		std::ranges::any_of(tasks, [](auto &entry) { return entry.second.status == eAccepted; });
	if(!hasAcceptedTask)
		lastAcceptedTask = 0;
	// This comes after the check for a completed task, so if one list brings both changes, the
	// accepted task counts as the last one.
	if(const int acceptedTask = findChangedTask(oldTasks, tasks, eAcceptable, eAccepted))
		lastAcceptedTask = lastChangedTask = acceptedTask;

	return completedTask;
}

void TaskList::markAccepted(int id)
{
	tasks.at(id).status = eAccepted;
	lastAcceptedTask = lastChangedTask = id;
}

void TaskList::markDeliverable(int id)
{
	tasks.at(id).status = eDeliverable;
	lastChangedTask = id;
}

void TaskList::markDelivered(int id)
{
	tasks.at(id).status = eDelivered;
}

const DATA_TASK_ITEM *TaskList::find(int id) const
{
	const auto task = tasks.find(id);
	return task == tasks.end() ? nullptr : &task->second;
}

// The task must be in the tables.
const DATA_TASK_ITEM *TaskList::findFirst(int type, uint8_t status) const
{
	for(auto &[id, task] : tasks)
		if(task.status == status && the<TaskCfg>().get(id)->type == type)
			return &task;
	return nullptr;
}

// Returns the task that the first successful step finds.
const DATA_TASK_ITEM *TaskList::chooseForTracker() const
{
	// findFirst() and requiresBetterEquipment() dereference the table row, so a single task
	// without a row means that no task is chosen.
	for(auto &[id, task] : tasks)
		if(!the<TaskCfg>().get(id)) {
			cclog("no config for task %d", id);
			return nullptr;
		}

	for(const auto status : {eDeliverable, eAccepted, eAcceptable})
		if(const DATA_TASK_ITEM *mainTask = findFirst(TaskType::eMainTask, status))
			return mainTask;

	// The last change may have left the list. If task 7 is accepted and then task 5 is completed,
	// the ids are 5 and 7; once a new list lacks 5, task 7 is chosen.
	for(const int id : {lastChangedTask, lastAcceptedTask})
		if(const DATA_TASK_ITEM *recentTask = find(id))
			return recentTask;

	if(const DATA_TASK_ITEM *completedTask = findFirst(TaskType::eBranchTask, eDeliverable))
		return completedTask;

	// An accepted task comes before a new one, unless it requires better equipment.
	const DATA_TASK_ITEM *acceptedTask = findFirst(TaskType::eBranchTask, eAccepted);
	const DATA_TASK_ITEM *newTask = findFirst(TaskType::eBranchTask, eAcceptable);
	if(acceptedTask && newTask && requiresBetterEquipment(*acceptedTask))
		return newTask;
	if(acceptedTask)
		return acceptedTask;
	if(newTask)
		return newTask;

	return findFirst(TaskType::eMainTask, eUnacceptable);
}

std::vector<const DATA_TASK_ITEM *> TaskList::findByNpc(int npcId) const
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
