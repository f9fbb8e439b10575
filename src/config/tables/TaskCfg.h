#pragma once
#include "config/Table.h"

// What a task demands: "finish_barrier" (barrier, times), "equip_level" (an equipment raised in quality), or nothing
// but a talk with the end NPC.
struct TaskContent {
	std::string kind;
	int a = 0, b = 0;
};

struct TaskRow {
	int id = 0;
	std::string name, desc;
	int type = 0; // TaskType
	int minLv = 0; // role level
	int prev = 0; // the task that must be done first; 0 for none
	int start_npc = 0, end_npc = 0; // 0: none
	std::string start_talk, unfinished_talk, end_talk;
	TaskContent content;
	int exp = 0, coin = 0, experience = 0; // rewards of the task
	std::string icon; // in images/taskIcons/, without ".png"
};

struct EverydayTaskRow {
	int id = 0;
	std::string name, desc;
	int icon = 0;
	int condition = 0; // how often it must be done
	std::vector<RewardEntry> rewards;
	std::optional<int> base_exp; // base value for `calcExp`
	std::optional<int> function_id; // the function that the button opens; without it the task isn't listed
};

class TaskCfg : public Table<TaskRow> {
public:
	void load() override;
	const std::map<int, EverydayTaskRow> &getEverydayTasks() const { return everydayTasks; }
	const EverydayTaskRow *getEverydayTaskById(int id) const { return findRow(everydayTasks, id); }

private:
	std::map<int, EverydayTaskRow> everydayTasks;
};

int calcExp(int baseExp, int level); // experience from an everyday task
