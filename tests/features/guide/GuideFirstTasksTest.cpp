/*
 * Follows the guides to the first story tasks: walking to an NPC, accepting or handing in a task,
 * and finding its barrier on the map. The tests push task lists as the server would and watch
 * which step the guide shows. In the guide to a talk, step 1 sends the hero to the NPC and step 2
 * deals with the dialog there, so the tests move between these steps by walking or by closing the
 * dialog. The map fixture adds a partly won chapter and uses the later steps 3 and 4.
 */
#include "engine/Input.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/guide/GuideTest.h"
#include "features/mail/MailUI.h"
#include "features/task/NpcDialog.h"
#include "features/task/TaskController.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_30.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"

// The guides to the first tasks of the story.
class GuideFirstTasksTest : public NewcomerGuideTest {
protected:
	static constexpr int FIGHT = 43000101, TALK = 43000102;

	void offerTask(int task) { player().push(PlayerTasks{.acceptable_tasks = {{task, TaskStatus::eAcceptable}}}); }
};

// ---------------------------------------------------------------- the way to the NPC

TEST_F(GuideFirstTasksTest, NpcIntroducesHimselfWhileTheHeroApproaches)
{
	offerTask(FIGHT);
	EXPECT_TRUE(wait([this] { return findVisibleNode("guideWords"); }, 3));
}

TEST_F(GuideFirstTasksTest, FingerDoesNotSendAHeroWhoIsAlreadyWalkingToTheTask)
{
	offerTask(TALK);
	// The hero sets off by himself, so step 1 must not show up for three seconds. The guide goes
	// straight on to step 2 once he has arrived.
	EXPECT_FALSE(waitForStep(1, 3));
	EXPECT_TRUE(waitForStep(2)) << "the guide shows how to accept the task";
}

TEST_F(GuideFirstTasksTest, FingerSendsTheHeroBackIfThePlayerClosesTheDialog)
{
	offerTask(TALK);
	ASSERT_TRUE(waitForStep(2));
	NpcDialog::hideDlg();
	ASSERT_TRUE(waitForStep(1));
	tapWhereFingerPoints();
	EXPECT_TRUE(waitForStep(2));
}

// The player may still look at a screen, for example that of the last guide.
TEST_F(GuideFirstTasksTest, WalkToAnNpcIsReportedEvenIfAScreenWasOpen)
{
	MailUI::showDlg();
	ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance(); }));
	offerTask(TALK);
	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_DIALOGUE_TASK_43000102; }));
	// Stops the hero, who may already be on his way, so that the walk started below is the one
	// that completes step 1.
	the<Game>().getMainRole()->stand();
	tick(2);
	the<TaskController>().findPathByTask(TALK);
	ASSERT_TRUE(wait([] { return runningStep() == 2; }, 15));

	tick();
	const auto report = server().lastReceived<ReportCheckpointReached>();
	// There may be no report at all, so this is asserted before the report is dereferenced.
	ASSERT_TRUE(report);
	EXPECT_EQ(report->barrier_id, GUIDE_DIALOGUE_TASK_43000102);
	// The report names the step just completed, not the one now shown: step 2 is running, and step
	// 1 is reported.
	EXPECT_EQ(report->check_point, "cp_guide_step_1");
}

TEST_F(GuideFirstTasksTest, FingerIgnoresATaskThatIsBeingHandedIn)
{
	constexpr double LATENCY = 0.4;
	the<GameCfg>().tutorial = false; // until the player arrives
	player().push(PlayerTasks{.accepted_tasks = {{FIGHT, TaskStatus::eDeliverable}}});
	tick(0.1);
	// Switched on again before the arrival, which is what should start the guide.
	the<GameCfg>().tutorial = true;
	arriveInTown();
	// Slow replies keep the client waiting after the last tap. During this time the task still
	// looks deliverable, and the guide must not start over.
	setLatency(LATENCY);
	for(const int step : {1, 2}) {
		ASSERT_TRUE(waitForGuideStep(GUIDE_SUBMIT_TASK_43000101, step, 20)) << step;
		tapWhereFingerPoints();
	}

	tick(0.1);
	// Watches for 1.5 * 0.4 = 0.6 seconds, which is longer than one latency.
	EXPECT_FALSE(wait([] { return runningGuide() == GUIDE_SUBMIT_TASK_43000101; }, 1.5 * LATENCY));
}

// ---------------------------------------------------------------- the map

// The player has accepted a task whose barrier is in the second place on the map.
class GuideFirstMapTest : public GuideFirstTasksTest {
protected:
	GuideFirstMapTest()
	{
		constexpr int TASK_IN_SECOND_PLACE = 43000107, BARRIERS = 41000200, WON_BARRIERS = 3;
		DATA_CHAPTER_INFO chapter{.id = 1};
		// Runs from 1 to 4, giving barriers 41000201 to 41000204. The first three have an
		// evaluation, so they count as won. The fourth is enabled but has none yet.
		for(int number = 1; number <= WON_BARRIERS + 1; number++)
			chapter.barrier_infos.push_back(
				{.barrier_id = BARRIERS + number, .enable = 1, .evaluation = uint8_t(number <= WON_BARRIERS)});
		CampaignChapters chapters;
		chapters.chapter_infos.push_back(chapter);
		player().push(chapters);
		player().push(PlayerTasks{.accepted_tasks = {{TASK_IN_SECOND_PLACE, TaskStatus::eAccepted}}});
	}
	void openMap()
	{
		ASSERT_TRUE(waitForStep(GO_TO_MAP));
		tapWhereFingerPoints();
		// Allows 15 seconds, as the map opens some time after the tap.
		ASSERT_TRUE(waitForStep(CHOOSE_PLACE, 15));
	}

	enum Step { GO_TO_MAP = 3, CHOOSE_PLACE };
};

// The map is still animating the path to the new place.
TEST_F(GuideFirstMapTest, FingerPointsAtAPlaceThatWasJustUnlocked)
{
	// Doesn't use openMap, because the screen is to be opened directly here instead of by a tap at
	// the finger.
	ASSERT_TRUE(waitForStep(GO_TO_MAP));
	the<Screens>().show("DungeonEntryUI");
	EXPECT_TRUE(waitForStep(CHOOSE_PLACE));
}

TEST_F(GuideFirstMapTest, FingerPointsAtTheRightPlaceAfterAWrongOneIsClosed)
{
	openMap();
	tap("serie1");
	ASSERT_TRUE(wait([] { return DungeonSeriesUI::getBuiltInstance(); }));
	// The guide has to keep quiet for the full three seconds. Pointing here would lead the player
	// to a barrier that isn't his task.
	EXPECT_FALSE(wait(isPointing, 3)) << "the finger doesn't point at a barrier in the wrong place";

	DungeonSeriesUI::closeDlg();
	EXPECT_TRUE(waitForStep(CHOOSE_PLACE));
}

TEST_F(GuideFirstMapTest, GamepadTapsWhereTheFingerPoints)
{
	openMap();
	// A precondition of this test: the gamepad button must follow the finger even when the guide
	// doesn't force the player.
	ASSERT_FALSE(guides().isCurGuideForce()) << "the player may do something else";
	tick(0.5);
	the<Input>().padDown("buttonA");
	// The button stays down for a tick, so that press and release aren't handled in the same
	// moment.
	tick();
	the<Input>().padUp("buttonA");
	EXPECT_TRUE(wait([] { return DungeonSeriesUI::getBuiltInstance(); }));
}
