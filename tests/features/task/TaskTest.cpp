/*
 * Checks how the client tracks, sorts and shows tasks, and how actions of the player count for
 * them on the server. Some tests push task messages straight to the client, others perform actions
 * and let the server do the counting. Either way a few frames have to run before TaskController or
 * a screen shows the result. TaskController compares a new list with the one before it, so within
 * a test the order of the pushes matters.
 */
#include "GameTest.h"
#include "TextsIn.h"
#include "config/tables/ExpCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/TaskCfg.h"
#include "engine/Theatre.h"
#include "features/GrownTest.h"
#include "features/equip/Furnished.h"
#include "features/task/NpcDialog.h"
#include "features/task/TaskController.h"
#include "features/task/TaskUI.h"
#include "gameserver/Days.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_30.h"
#include "net/messages/pt_45.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/widgets/List.h"

using enum TaskStatus::Value;

namespace {
constexpr int MAIN = 43000103;
constexpr int EQUIP = 43010101, TWICE = 43010102, ELITE = 43010103; // branch tasks
using TaskRecords = std::vector<DATA_TASK_ITEM>;

class TaskTest : public GameTest {
protected:
	// Sends all records as accepted_tasks, whatever their status says, and runs frames until the
	// client has handled the message.
	void receiveTasks(const TaskRecords &tasks)
	{
		server().onlinePlayers()[0]->push(PlayerTasks{.accepted_tasks = tasks});
		tick(0.1);
	}
	// Returns 0 when no task is tracked, so the expected values can be plain ids.
	int getTrackedTaskId() const
	{
		const auto *task = the<TaskController>().getCurrentActiveTask();
		return task ? task->id : 0;
	}
};
}

TEST_F(TaskTest, TrackerShowsTheMostImportantTask)
{
	enterGame();
	const struct {
		TaskRecords tasks;
		int trackedTask;
	} cases[] = {
		{{}, 0},
		{{{MAIN, eUnacceptable}}, MAIN},
		{{{MAIN, eUnacceptable}, {TWICE, eAcceptable}}, TWICE},
		{{{MAIN, eAcceptable}, {TWICE, eDeliverable}}, MAIN},
		{{{EQUIP, eAccepted}, {TWICE, eAcceptable}}, TWICE}, // tasks for better equipment rank lower
		{{{EQUIP, eAccepted}}, EQUIP},
		{{{1, eAccepted}, {MAIN, eAccepted}}, 0}, // the client doesn't know task 1
	};
	// The cases run in one session, so each list also has to replace the one before. They show
	// that the status alone doesn't decide: an acceptable main task beats a deliverable branch
	// task, but an unacceptable main task loses to an acceptable branch task.
	for(size_t i = 0; i < std::size(cases); i++) {
		receiveTasks(cases[i].tasks);
		EXPECT_EQ(getTrackedTaskId(), cases[i].trackedTask) << i;
	}

	// TWICE arrives already deliverable and wasn't in the list before, so it doesn't count as
	// newly completed.
	receiveTasks({{TWICE, eDeliverable}, {ELITE, eAccepted}});
	EXPECT_FALSE(the<TaskController>().isCompleteNewTask());

	// ELITE was accepted in the previous list and is deliverable now. This change is what counts
	// as a new completion.
	receiveTasks({{TWICE, eDeliverable}, {ELITE, eDeliverable, 3, 1}});
	EXPECT_TRUE(the<TaskController>().isCompleteNewTask());
	EXPECT_EQ(getTrackedTaskId(), ELITE) << "the task that changed last is tracked";

	// Only the count differs from the last list, from 1 to 2, while the status stays the same. The
	// client must still take over the new record.
	receiveTasks({{TWICE, eDeliverable}, {ELITE, eDeliverable, 3, 2}});
	EXPECT_EQ(the<TaskController>().getCurrentActiveTask()->finish_count, 2)
		<< "the latest count of the server applies";

	server().onlinePlayers()[0]->push(TaskDelivered{.ret = 0, .id = ELITE});
	tick(0.1);
	EXPECT_EQ(getTrackedTaskId(), ELITE) << "the delivered task is tracked until the server sends new tasks";
	EXPECT_FALSE(the<TaskController>().isCompleteNewTask()) << "a delivered task no longer counts as newly completed";
}

TEST_F(TaskTest, LevelUpOffersNewTasks)
{
	constexpr int UNLOCK_LEVEL = 5; // the level at which the server offers the task TWICE
	enterGame();
	Player &player = *server().onlinePlayers()[0];
	EXPECT_FALSE(the<TaskController>().getCurrentTasks().contains(TWICE));
	// The experience comes in portions of 100 until the server's own record of the role reaches
	// level 5. The client learns of the new task in the frames that follow.
	while(player.role.ga.lv < UNLOCK_LEVEL)
		giveRewards(player, {{RewardType::eExp, 100}});
	tick(0.3);
	EXPECT_TRUE(the<TaskController>().getCurrentTasks().contains(TWICE));
}

TEST_F(TaskTest, AcceptedTaskMayBeRemovedByAnUpdate)
{
	constexpr int FIRST_MAIN_TASK = 43000101, FIRST_BARRIER = 41000201;
	enterGame();
	the<TaskController>().acceptTask(FIRST_MAIN_TASK);
	tick(0.3);
	ASSERT_EQ(the<TaskController>().getCurrentTasks().at(FIRST_MAIN_TASK).status, eAccepted);

	// The accepted task has no section in this table, only MAIN has one. The task must therefore
	// be accepted before the table is loaded again, and the restarted server then meets a player
	// whose task it can't look up.
	files.write("data/upd/res/ini/base_task.ini", "[" + std::to_string(MAIN) + "]\n");
	the<TaskCfg>().load();
	const auto newServer = restartServer(server());
	countTaskProgress(*newServer->findPlayerByName("灯影"), "finish_barrier", FIRST_BARRIER); // must not crash
}

TEST_F(TaskTest, EquipmentUpgradesCountForTasks)
{
	// The id of a daily task, not a number of upgrades.
	constexpr int STRENGTHEN_THRICE = 2;
	enterGame();
	Player &player = *server().onlinePlayers()[0];
	prepareForWorkshop(player);
	the<TaskController>().acceptTask(EQUIP);
	tick(0.3);
	EXPECT_EQ(the<TaskController>().getCurrentTasks().at(EQUIP).status, eAccepted);

	// Pays for one quality upgrade of each worn item. Items without an upgrade rule yield null and
	// are skipped.
	for(auto &[part, item] : player.data<Wardrobe>().worn)
		if(const EquipUpgradeRow *rule = the<GoodsCfg>().get_equip_upgrade_quality_cfg(item.goods_id))
			for(auto &need : rule->need_goods)
				putIntoBag(player, need.goods_id, need.num);

	// The requests go straight to the server without any screen. Each worn item gets one quality
	// upgrade and one strengthening, so the daily task needs at least three worn items to be
	// finished.
	for(auto &[part, item] : the<EquipController>().getWornItems()) {
		the<GameSocket>().send(UpgradeEquipmentQuality{item.id});
		the<GameSocket>().send(StrengthenEquipment{uint8_t(part), 1});
	}

	// Requested after the upgrades, so that the answer already contains their counts.
	the<GameSocket>().send(RequestEverydayTasks{});
	tick(0.3);
	EXPECT_EQ(the<TaskController>().getCurrentTasks().at(EQUIP).status, eDeliverable);

	const auto &dailyTasks = the<TaskController>().getEverydayTaskInfo();
	const auto strengthenTask = std::ranges::find(dailyTasks, STRENGTHEN_THRICE, &DATA_EVERYDAY_TASK_ITEM::id);
	ASSERT_NE(strengthenTask, dailyTasks.end());
	EXPECT_EQ(strengthenTask->reward_state, EverydayTaskState::FINISHED);
}

TEST_F(TaskTest, ActionsCountForDailyTasks)
{
	enterGame();
	// One action for each of the four functions expected below. The list of daily tasks is
	// requested last, so that it includes all of them.
	the<GameSocket>().send(DrawLottery{.type = 1});
	the<GameSocket>().send(ThrowBoardDice{});
	the<GameSocket>().send(AssignBarracksVisitor{.visitor_id = 3}); // a guest of the camp
	the<GameSocket>().send(StartVeinMining{.resource_id = 1}); // a vein of ore in the camp war
	the<GameSocket>().send(RequestEverydayTasks{});
	tick(0.3);

	// A set, because several daily tasks may belong to the same function. It is compared as a
	// whole, so an action that counted for a wrong function would fail the test too.
	std::set<int> startedFunctions;
	for(auto &dailyTask : the<TaskController>().getEverydayTaskInfo())
		if(dailyTask.times > 0)
			startedFunctions.insert(the<TaskCfg>().getEverydayTaskById(dailyTask.id)->function_id.value());
	EXPECT_EQ(startedFunctions,
			  (std::set<int>{FunctionIDS::Draw, FunctionIDS::DailyTask, FunctionIDS::Camp, FunctionIDS::CampWar}));
}

TEST_F(TaskTest, RewardMessageIncludesExperienceUsedForALevelUp)
{
	constexpr int BARRIER_TASK = 1, LEVEL = 17, MISSING_EXP = 10;
	enterGame();
	Player &player = *server().onlinePlayers()[0];
	makeAdvanced(player, LEVEL, 0);
	// Leaves the player 10 short of the next level, so the reward has to be split: 10 complete
	// level 17 and the rest is kept at level 18.
	player.role.ga.exp = the<ExpCfg>().get(LEVEL)->exp - MISSING_EXP;
	countDailyTaskProgress(player, 0, 3);
	tick(2);
	the<TaskController>().getEverydayTaskReward(BARRIER_TASK);
	tick(0.5);
	ASSERT_EQ(the<RoleController>().get_lv(), LEVEL + 1);
	// The experience starts again from zero after the level-up, so the reward is the 10 that were
	// missing plus what is left. With 40 left, the message has to say 50, not 40.
	const int gainedExp = MISSING_EXP + the<RoleController>().get_exp();
	EXPECT_NE(collectTexts(*the<Theatre>().stage()).find("经验X" + std::to_string(gainedExp)), std::string::npos);
}

TEST_F(TaskTest, DailyTasksResetAtMidnight)
{
	enterGame();
	the<Days>().setDayLength(10);
	countDailyTaskProgress(*server().onlinePlayers()[0], 0, 3); // barriers
	the<Screens>().show("TaskUI", {.number = 2});
	ASSERT_TRUE(wait([] { return TaskUI::getBuiltInstance(); }));
	tick(0.5);
	// Reads the rows of the open screen rather than TaskController, so the test also proves that
	// the screen was refreshed. The cast isn't checked at run time: the type in List must be the
	// one the widget was made with.
	const auto getFirstTaskState = [this] {
		auto &dailyTasks = static_cast<List<DATA_EVERYDAY_TASK_ITEM> &>(findList("nodeEverydayTaskList"));
		return dailyTasks.get_data()[0].reward_state;
	};
	EXPECT_EQ(getFirstTaskState(), EverydayTaskState::FINISHED);

	// Stops a tenth of a second after midnight, and the frames that follow give the open screen
	// time to change.
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	EXPECT_EQ(getFirstTaskState(), EverydayTaskState::UNFINISHED);
}

TEST_F(TaskTest, HeroWalksToATaskOnlyWhenItIsNew)
{
	enterGame();
	const auto isWalking = [] { return the<Game>().getMainRole()->path.isFindingPath(); };
	// Asking again for tasks that the client already knows must not set the hero in motion. The
	// wait therefore has to run out after a second.
	the<TaskController>().queryTaskInfo();
	EXPECT_FALSE(wait(isWalking, 1));
	server().onlinePlayers()[0]->push(PlayerTasks{.acceptable_tasks = {{MAIN, eAcceptable}}});
	EXPECT_TRUE(wait(isWalking, 1)) << "the hero walks to a new task";
}

// The player may open the NPC's dialog again before the server has confirmed the delivery.
TEST_F(TaskTest, OpenNpcDialogUpdatesWhenATaskIsDelivered)
{
	enterGame();
	receiveTasks({{TWICE, eDeliverable}});
	// Opens the dialog of the NPC who takes the finished task, not of the one who gave it.
	NpcDialog::showDlg(the<TaskCfg>().get(TWICE)->end_npc);
	tick(0.5);
	ASSERT_TRUE(findVisibleNode("menuItemDeliver"));

	server().onlinePlayers()[0]->push(TaskDelivered{.ret = 0, .id = TWICE});
	tick(0.1);
	EXPECT_FALSE(findVisibleNode("menuItemDeliver") || findVisibleNode("ttfTaskName"));

	// The same task comes back as deliverable while the dialog is still open, and the button has
	// to return without the dialog being opened again.
	receiveTasks({{TWICE, eDeliverable}});
	EXPECT_TRUE(findVisibleNode("menuItemDeliver"));
	NpcDialog::hideDlg();
	EXPECT_FALSE(findVisibleNode("menuItemDeliver")) << "the button is hidden while the dialog closes";

	// Closing takes a moment. The button is therefore checked before these frames and the dialog
	// itself after them.
	tick(0.2);
	EXPECT_FALSE(NpcDialog::getBuiltInstance());
}

TEST_F(TaskTest, ListStartsWithTheMostUrgentTask)
{
	enterGame();
	// The task for better equipment stays behind TWICE although it can already be delivered, and
	// the unacceptable main task comes last. ELITE has a count of 7 where 3 are required, which
	// the label below must limit to 3/3.
	receiveTasks({{MAIN, eUnacceptable}, {EQUIP, eDeliverable}, {TWICE, eAcceptable}, {ELITE, eAccepted, 3, 7}});
	TaskUI::showDlg();
	ASSERT_TRUE(wait([] { return TaskUI::getBuiltInstance(); }));
	tick(0.5);
	std::vector<int> taskIds;
	for(auto &task : static_cast<List<DATA_TASK_ITEM> &>(findList("nodeTaskList")).get_data())
		taskIds.push_back(task.id);
	EXPECT_EQ(taskIds, (std::vector<int>{ELITE, TWICE, EQUIP, MAIN}));
	EXPECT_EQ(readLabel("ttfTaskCount"), "3/3") << "the count doesn't exceed the required number";

	// Rows count from 1, so this is EQUIP, the only deliverable task in the list.
	tapRow("nodeTaskList", 3);
	EXPECT_EQ(readLabel("ttfFindPath"), "交付任务");
}

TEST_F(TaskTest, NoButtonsShowWithoutTasks)
{
	enterGame();
	receiveTasks({});
	// Must be in place before the screen opens, so that the daily tab is empty as well.
	server().answer<RequestEverydayTasks>([](Player &, const RequestEverydayTasks &) { return EverydayTaskList{}; });
	TaskUI::showDlg();
	ASSERT_TRUE(wait([] { return TaskUI::getBuiltInstance(); }));
	tick(0.5);
	for(auto [tab, button] : {std::pair{"btnTask", "ttfFindPath"}, {"btnEverydayTask", "ttfEverydayTaskFindPath"}}) {
		tap(tab);
		EXPECT_FALSE(findVisibleNode(button));
	}
}

TEST_F(TaskTest, ListScrollsToTheTrackedTask)
{
	enterGame();
	// Makes a list of twelve: ELITE and up to eleven deliverable branch tasks. Equipment tasks are
	// left out because they rank lower and would stand behind ELITE, and ELITE itself is skipped
	// to avoid a duplicate.
	TaskRecords tasks{{ELITE, eAcceptable}};
	for(auto &[id, row] : the<TaskCfg>().all())
		if(row.type == TaskType::eBranchTask && row.content.kind != "equip_level" && id != ELITE && tasks.size() < 12)
			tasks.push_back({id, eDeliverable});
	receiveTasks(tasks);
	// The change from acceptable to accepted makes ELITE the tracked task. In the list the
	// deliverable tasks still stand before it, so it is the twelfth row and the list has to
	// scroll.
	tasks[0].status = eAccepted;
	receiveTasks(tasks);
	ASSERT_EQ(getTrackedTaskId(), ELITE);

	TaskUI::showDlg(ScreenArg{.record = FindPathWish()});
	ASSERT_TRUE(wait([] { return TaskUI::getBuiltInstance(); }));
	EXPECT_EQ(findList("nodeTaskList").get_selectedIndex(), 12);
	EXPECT_EQ(findList("nodeTaskList").get_cur_page(), 3);
}

// The NPC who accepts a finished task may also give the next one. The dialog then goes on with that task.
TEST_F(TaskTest, NpcOffersTheNextTaskAfterADelivery)
{
	constexpr int FINISHED_TASK = 43000101, NEXT_TASK = 43000102;
	enterGame();
	// Replaces the server's usual handling of a delivery. The confirmation goes first and the new
	// list, which no longer contains the finished task, directly after it.
	server().answer<DeliverTask>([](Player &player, const DeliverTask &request) {
		player.push(TaskDelivered{0, request.id});
		player.push(PlayerTasks{.acceptable_tasks = {{NEXT_TASK, eAcceptable}}});
	});
	receiveTasks({{FINISHED_TASK, eDeliverable}});
	the<TaskController>().taskFindPath();
	ASSERT_TRUE(wait([] { return NpcDialog::getBuiltInstance(); }, 20));
	tick(0.5);
	tap("menuItemDeliver");
	// Nothing opens the dialog a second time, so the button can only appear if the open dialog
	// moves on to the next task.
	EXPECT_TRUE(wait([this] { return findVisibleNode("menuItemAccept"); }, 3));
}
