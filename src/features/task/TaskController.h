#pragma once

// The player's tasks. He has none yet.
class TaskController {
public:
	void continuePath() {}								// of the task that he follows, or of the one that is active
	bool isCompleteNewTask() const { return false; } // since he was last told
	void goDeliverTask() {}							// he walks to whom he has to tell
};
