#pragma once
#include "net/messages/pt_13.h"
#include <vector>

// The tasks that the player can repeat every day. The server counts what has been done.
class EverydayTasks {
public:
	void start();

	void requestList();
	void requestUnfinishedState(); // for isAnyUnfinished()
	const std::vector<DATA_EVERYDAY_TASK_ITEM> &getAll() const { return tasks; }
	bool isAnyUnfinished() const { return hasUnfinishedTask; }
	void claimReward(int id);

private:
	void onRewardClaimed(const EverydayTaskRewardClaimed &reply);

	std::vector<DATA_EVERYDAY_TASK_ITEM> tasks;
	bool hasUnfinishedTask = false; // reported by the server apart from the list
};
