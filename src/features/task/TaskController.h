#pragma once

// The player's tasks. He has none yet.
class TaskController {
public:
	void continuePath() {}								// of the task that he follows, or of the one that is active
	bool isCompleteNewTask() const { return false; } // since he was last told
	void goDeliverTask() {}							// he walks to whom he has to tell

	// He is on the way to a barrier that a task wants more than once: its list hints at sweeping.
	void set_finding_sweep_task_state(bool to) { findsSweep = to; }
	bool is_finding_sweep_task() const { return findsSweep; }

private:
	bool findsSweep = false;
};
