/*
 * Plays the first main task and a daily task through the real screens and saves pictures on the
 * way. The steps wait until a status in TaskController or a built dialog shows that the previous
 * step has taken effect, and only then tap the next button. Progress in barriers is counted
 * directly on the server instead of being fought for.
 */
#include "GameTest.h"
#include "Shown.h"
#include "features/task/NpcDialog.h"
#include "features/task/TaskController.h"
#include "features/task/TaskUI.h"
#include "gameserver/Tasks.h"
#include "scene/Game.h"

namespace {
const Shown tasks([] { TaskUI::showDlg(); });
const Shown talk([] { NpcDialog::showDlg(44000003); });

// A task that isn't among the current ones counts as delivered, so waiting for eAcceptable simply
// goes on until the task arrives.
uint8_t getTaskStatus(int id)
{
	const auto &tasks = the<TaskController>().getCurrentTasks();
	const auto it = tasks.find(id);
	return it == tasks.end() ? uint8_t(TaskStatus::eDelivered) : it->second.status;
}
}

// The first task of the game: from the NPC who gives it to the barrier and back.
TEST_F(GamePictureTest, FirstTaskLeadsToTheLevelAndBack)
{
	constexpr int FIRST = 43000101, SECOND = 43000102, BARRIER = 41000201;
	enterGame();
	ASSERT_TRUE(wait([] { return getTaskStatus(FIRST) == TaskStatus::eAcceptable; }));
	savePicture("town");

	the<TaskController>().taskFindPath();
	ASSERT_TRUE(wait([] { return NpcDialog::getBuiltInstance(); }, 20)); // the hero walks to the NPC
	tick(1);
	savePicture("npc_dialog");

	tap("menuItemAccept");
	ASSERT_TRUE(wait([] { return getTaskStatus(FIRST) == TaskStatus::eAccepted; }));
	tick(2); // the hero already walks to the barrier
	savePicture("task_accepted");

	// One finished barrier is enough to turn the task from accepted to deliverable.
	countTaskProgress(*server().findPlayerByName("灯影"), "finish_barrier", BARRIER);
	ASSERT_TRUE(wait([] { return getTaskStatus(FIRST) == TaskStatus::eDeliverable; }));
	TaskUI::showDlg();
	tick(1);
	savePicture("tasks");

	tap("ttfFindPath");
	ASSERT_TRUE(wait([] { return NpcDialog::getBuiltInstance(); }, 20));
	tick(1);
	tap("menuItemDeliver");
	EXPECT_TRUE(wait([] { return getTaskStatus(SECOND) == TaskStatus::eAcceptable; }));
}

TEST_F(GamePictureTest, DailyTasksPayRewards)
{
	enterGame();
	// Three at once fill the counter of the first daily task, which the label then shows as 3/3.
	countDailyTaskProgress(*server().findPlayerByName("灯影"), 0, 3);
	TaskUI::showDlg(ScreenArg{.number = 2});
	ASSERT_TRUE(wait([] { return TaskUI::getBuiltInstance(); }));
	tick(1);
	savePicture("tasks_everyday");
	EXPECT_EQ(readLabel("ttfEverydayTaskCount"), "3/3");

	tap("ttfEverydayTaskFindPath");
	EXPECT_TRUE(wait(
		[] { return the<TaskController>().getEverydayTaskInfo()[0].reward_state == EverydayTaskState::DELIVERED; }));
}
