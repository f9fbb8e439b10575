#pragma once
#include "net/messages/pt_30.h"
#include <map>
#include <vector>

// The player's tasks, as the server has listed them. Also knows which task has changed last, because the tracker in
// town shows that one.
class TaskList {
public:
	using Tasks = std::map<int, DATA_TASK_ITEM>; // by id

	// Returns the id of a task that the player has completed since the last list; 0 for none.
	int replace(const PlayerTasks &message);
	// These functions need the id of a listed task.
	void markAccepted(int id);
	void markDeliverable(int id);
	void markDelivered(int id);

	const Tasks &getAll() const { return tasks; }
	const DATA_TASK_ITEM *find(int id) const; // null if the task isn't listed
	const DATA_TASK_ITEM *chooseForTracker() const; // null for none
	// The tasks that can be accepted from this NPC or handed in there.
	std::vector<const DATA_TASK_ITEM *> findByNpc(int npcId) const;

private:
	const DATA_TASK_ITEM *findFirst(int type, uint8_t status) const;

	Tasks tasks;
	int lastChangedTask = 0, lastAcceptedTask = 0; // ids; 0 for none
};
