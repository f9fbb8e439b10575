#pragma once
#include "config/Table.h"

// What the player must do for a task. With the kind "finish_barrier", `a` is the barrier and `b` how often it must be
// won. With "equip_level", the quality of an item must be raised. Without a kind, the player only talks to the NPC
// `end_npc`.
struct TaskContent {
	std::string kind;
	int a = 0, b = 0;
};

struct TaskRow {
	int id = 0;
	std::string name, desc;
	int type = 0; // a TaskType
	int minLv = 0; // hero level needed to accept the task
	int prev = 0; // task that must be finished before; 0 for none
	int start_npc = 0, end_npc = 0; // the NPCs who give the task and accept its delivery; 0 for none
	std::string start_talk, unfinished_talk, end_talk;
	TaskContent content;
	int exp = 0, coin = 0, experience = 0; // rewards of the task
	std::string icon; // picture in images/taskIcons/, without ".png"
};

struct EverydayTaskRow {
	int id = 0;
	std::string name, desc;
	int icon = 0;
	int condition = 0; // how often the player must do the task
	std::vector<RewardEntry> rewards;
	std::optional<int> base_exp; // base value from which `calcExp` calculates the experience
	std::optional<int> function_id; // function that the task's button opens; tasks without a function aren't listed
};

class TaskCfg : public Table<TaskRow> {
public:
	void load() override;
	const std::map<int, EverydayTaskRow> &getEverydayTasks() const { return everydayTasks; }
	const EverydayTaskRow *getEverydayTaskById(int id) const { return findRow(everydayTasks, id); }

private:
	std::map<int, EverydayTaskRow> everydayTasks;
};

int calcExp(int baseExp, int level); // the experience that an everyday task brings at this hero level
