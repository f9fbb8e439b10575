/*
 * Shows the active task in town and reacts to a wish to follow it. Both functions ask
 * TaskController for the task and TaskCfg for its row, and do nothing to the display or the hero
 * if either is missing. The task's status decides whose picture appears and whether the hero can
 * set off or the task screen opens instead.
 */
#include "hud/TaskTracker.h"
#include "config/tables/NpcCfg.h"
#include "config/tables/TaskCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/task/TaskController.h"
#include "features/task/TaskUI.h"
#include "hud/Hud.h"
#include "ui/Portraits.h"

namespace {
struct TaskGoal {
	std::string pictureFile, name;
};

// The NPC who gives or completes the task, or else the picture of the task itself.
TaskGoal getGoal(const TaskRow &row, int status)
{
	using namespace TaskStatus;
	// Stays 0 for an accepted task, and also if the row has 0 as its NPC. Both cases lead to the
	// task's own picture and name.
	int npcId = 0;
	if(status == eAcceptable || status == eUnacceptable)
		npcId = row.start_npc;
	else if(status != eAccepted)
		npcId = row.end_npc;
	if(!npcId)
		return {"images/taskIcons/" + row.icon + ".png", row.name};

	// The id may have no row in the table. The name is then empty, while the picture is still
	// looked up by the id.
	const NpcRow *npc = the<NpcCfg>().get(npcId);
	return {getHeadAndHalf(ObjType::eNPC, npcId).head, npc ? npc->name : ""};
}

void showPicture(Node &place, const std::string &file)
{
	constexpr Size PICTURE_SIZE{100, 100};
	const auto picture = std::make_shared<Sprite>();
	if(!picture->setFrame(file))
		return cclog("can't find head img for %s", file);
	picture->stretchTo(PICTURE_SIZE);
	// The old picture is removed only after the new one was found, so a missing file leaves the
	// place as it was.
	place.removeChildren();
	place.add(picture);
}
}

void updateTaskInfo(const Hud &town)
{
	const DATA_TASK_ITEM *task = the<TaskController>().getCurrentActiveTask();
	if(!task)
		return;
	const TaskRow *row = the<TaskCfg>().get(task->id);
	if(!row)
		return ccerr("can't find base task for %d", task->id);
	// Relies on eUnacceptable being the highest status. A new status with a greater value would be
	// rejected here before anything on the screen changes.
	if(task->status > TaskStatus::eUnacceptable)
		return cclog("unknow task status");

	const TaskGoal goal = getGoal(*row, task->status);
	town.node("nodeTask").setVisible(true);
	showPicture(town.node("nodeTaskInfo"), goal.pictureFile);
	town.node<Label>("ttfTaskInfo").setText(goal.name);

	const bool isMainTask = row->type == TaskType::eMainTask;
	town.node("ttfMainTask").setVisible(isMainTask);
	town.node("ttfBranchTask").setVisible(!isMainTask);
	auto &level = town.node<Label>("ttfAcceptLv");
	// The required level only matters while the task can't be accepted yet.
	level.setVisible(task->status == TaskStatus::eUnacceptable);
	level.setText(text("task.accept_lv", row->minLv));
}

void followCurrentTask()
{
	auto &tasks = the<TaskController>();
	const DATA_TASK_ITEM *task = tasks.getCurrentActiveTask();
	// A null row stands for both cases: no active task, or a task whose id isn't in the table.
	const TaskRow *row = task ? the<TaskCfg>().get(task->id) : nullptr;
	if(!row)
		return;
	// Branch tasks open the screen whatever their status is, and so does a main task that can't be
	// accepted yet.
	if(row->type == TaskType::eMainTask && task->status != TaskStatus::eUnacceptable)
		tasks.taskFindPath();
	else
		TaskUI::showDlg(ScreenArg{.record = FindPathWish()});
}
