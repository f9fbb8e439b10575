/*
 * Turns a table of a new player's first tasks into guides. A task with a fight yields two guides,
 * one up to the fight and one for handing the task in; a talk yields a single guide that covers
 * both. `createTaskGuides` picks the builders by `isOnlyTalk`, that is, by whether a row names the
 * same guide twice. The other functions answer questions from the same table, so a new task needs
 * only a new row.
 */
#include "features/guide/TaskGuides.h"
#include <algorithm>

namespace {
using enum GuideId::Value;

// clang-format off
constexpr TaskGuides TASKS[] = {
	{43000101, GUIDE_DO_TASK_43000101, GUIDE_SUBMIT_TASK_43000101, "serie1", "guide.introduction_do_task43000101_1_4"},
	{43000103, GUIDE_DO_TASK_43000103, GUIDE_SUBMIT_TASK_43000103, "serie1", "guide.introduction_do_task43000103_1_4"},
	{43000105, GUIDE_DO_TASK_43000105, GUIDE_SUBMIT_TASK_43000105, "serie1", "guide.introduction_do_task43000105_1_4"},
	{43000107, GUIDE_DO_TASK_43000107, GUIDE_SUBMIT_TASK_43000107, "serie2", "guide.introduction_do_task43000107_1_4"},
	{43000109, GUIDE_DO_TASK_43000109, GUIDE_SUBMIT_TASK_43000109, "serie2", "guide.introduction_do_task43000109_1_4"},
	{43000110, GUIDE_DO_TASK_43000110, GUIDE_SUBMIT_TASK_43000110, "serie2", "guide.introduction_do_task43000110_1_4"},
	{43000112, GUIDE_DO_TASK_43000112, GUIDE_SUBMIT_TASK_43000112, "serie3", "guide.introduction_do_task43000112_1_4"},
	{43000114, GUIDE_DO_TASK_43000114, GUIDE_SUBMIT_TASK_43000114, "serie3", "guide.introduction_do_task43000114_1_4"},
	{43000115, GUIDE_DO_TASK_43000115, GUIDE_SUBMIT_TASK_43000115, "serie3", "guide.introduction_do_task43000115_1_4"},

	{43000102, GUIDE_DIALOGUE_TASK_43000102, GUIDE_DIALOGUE_TASK_43000102},
	{43000104, GUIDE_DIALOGUE_TASK_43000104, GUIDE_DIALOGUE_TASK_43000104},
	{43000106, GUIDE_DIALOGUE_TASK_43000106, GUIDE_DIALOGUE_TASK_43000106},
	{43000108, GUIDE_DIALOGUE_TASK_43000108, GUIDE_DIALOGUE_TASK_43000108},
	{43000111, GUIDE_DIALOGUE_TASK_43000111, GUIDE_DIALOGUE_TASK_43000111},
	{43000113, GUIDE_DIALOGUE_TASK_43000113, GUIDE_DIALOGUE_TASK_43000113},
	{43000116, GUIDE_DIALOGUE_TASK_43000116, GUIDE_DIALOGUE_TASK_43000116},
	{43000117, GUIDE_DIALOGUE_TASK_43000117, GUIDE_DIALOGUE_TASK_43000117},
};
// clang-format on

// Only the guides for the first task block everything else and explain every step.
bool isFirstTask(const TaskGuides &task)
{
	// The task is recognised by its start guide, so its finish guide is forced as well.
	return task.start == GUIDE_DO_TASK_43000101;
}

int getKind(const TaskGuides &task)
{
	return isFirstTask(task) ? Guide::forced : Guide::free;
}

GuideStep tapTask(const TaskGuides &task, const char *explanation)
{
	// The explanation is dropped for later tasks. That is why the callers can pass the first
	// task's texts for every task.
	return {TOWN, "btnTask", isFirstTask(task) ? GuideWords{GuideWords::keeper, explanation} : GuideWords()};
}

// Only for tasks with a fight: `place` becomes a `std::string` here, which must not be made from
// null.
Guide createStartGuide(const TaskGuides &task)
{
	GuideStep chooseBarrier{"DungeonSeriesUI", "@choice"};
	// The count includes this step, so 1 leads straight on to the "@wanted" step.
	chooseBarrier.stepsToSkip = 1; // if the barrier is chosen already
	// The task button is tapped twice: first to reach the dialog where the task is accepted, then
	// to set out for the fight. Unlike the explanations in town, the text at the place is spoken
	// for every task.
	return {task.start,
			getKind(task),
			{tapTask(task, "guide.introduction_do_task43000101_1_1"),
			 {"NpcDialog", "menuItemAccept"},
			 tapTask(task, "guide.introduction_do_task43000101_1_3"),
			 {"DungeonEntryUI", task.place, {GuideWords::keeper, task.textAtPlace}},
			 chooseBarrier,
			 {"DungeonSeriesUI", "@wanted"}}};
}

Guide createFinishGuide(const TaskGuides &task)
{
	return {task.finish,
			getKind(task),
			{tapTask(task, "guide.introduction_submit_task43000101_1_1"), {"NpcDialog", "menuItemDeliver"}}};
}

// The first round accepts the task and the second delivers it, each beginning with the same tap in
// town.
Guide createTalkGuide(const TaskGuides &task)
{
	const GuideStep goToNpc{TOWN, "btnTask"};
	return {
		task.start, Guide::free, {goToNpc, {"NpcDialog", "menuItemAccept"}, goToNpc, {"NpcDialog", "menuItemDeliver"}}};
}
}

std::span<const TaskGuides> allTaskGuides()
{
	// The span refers to a constant array that lives as long as the program, so callers may keep
	// it.
	return TASKS;
}

bool isTaskGuide(int guide)
{
	// For a talk both comparisons test the same guide.
	return std::ranges::any_of(TASKS, [=](auto &task) { return task.start == guide || task.finish == guide; });
}

std::vector<Guide> createTaskGuides()
{
	std::vector<Guide> guides;
	for(const TaskGuides &task : TASKS) {
		// A talk must add one guide only, since a second one would have the same id. With nine
		// fights and eight talks the result has 9 * 2 + 8 = 26 guides.
		if(task.isOnlyTalk()) {
			guides.push_back(createTalkGuide(task));
		} else {
			guides.push_back(createStartGuide(task));
			guides.push_back(createFinishGuide(task));
		}
	}
	return guides;
}
