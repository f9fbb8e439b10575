/*
 * Plays the game client against a test server, and checks that the guides lead a player onwards,
 * survive interruptions and start in the right order. The tests act as a player would, by tapping
 * where the finger points, or take shortcuts with showGuide() and finishStep(). They then compare
 * two sides: the guide manager's current guide, step and highlighted area in the client, and the
 * requests and player data that the server holds. Replies take time, so nearly all checks wait or
 * tick first, and some tests raise the latency to look at the moment before a reply.
 */
#include "app/GameMgr.h"
#include "config/GameCfg.h"
#include "config/tables/SkillCfg.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/GrownTest.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/CampaignSweep.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/dungeon/DungeonSweepUI.h"
#include "features/general/GeneralSkillInfoUI.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideSight.h"
#include "features/guide/GuideTable.h"
#include "features/mail/MailUI.h"
#include "features/mount/MountRules.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/pack/PackRules.h"
#include "features/pvp/PvpController.h"
#include "features/pvp/PvpEntry.h"
#include "features/reward/RewardController.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/skill/SkillController.h"
#include "features/skill/TalentAndSkillUI.h"
#include "features/task/NpcDialog.h"
#include "features/task/TaskController.h"
#include "gameserver/Barracks.h"
#include "gameserver/Generals.h"
#include "gameserver/SacredWeapons.h"
#include "gameserver/Strength.h"
#include "gameserver/Trials.h"
#include "gameserver/Wardrobe.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "hud/OpenFunction.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_21.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "ui/AlertManager.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
using enum GuideId::Value;
constexpr int BETTER_COAT = 81310404;
constexpr int FIRST_TASK = 43000101, GUIDE_TO_FIRST_TASK = 100;

// Base for tests with a new player. It doesn't enter the game by itself: a test calls enterGame()
// and then switches `tutorial` on, so that no guide starts while the test still prepares the
// player.
class GuideTest : public GameTest {
protected:
	static GuideManager &guides() { return the<GuideManager>(); }
	// The result is 0 if no guide runs.
	static int runningGuide() { return guides().getCurGuideInfo().guide; }
	static int runningStep() { return guides().getCurGuideInfo().step; }
	// Tells the guide manager that the hero has arrived, without changing the scene. This gives
	// waiting guides their turn, and the tick lets the chosen one begin.
	void arriveInTown()
	{
		guides().onArrivedInTown();
		tick(0.1);
	}
	// Whether the finger points at something.
	static bool isPointing() { return guides().getHighlightedArea().width > 0; }
	// Waits for the step and the finger together, because a step may begin before its control can
	// be tapped. It doesn't look at which guide runs. Where another guide could take over,
	// waitForGuideStep() is the stricter choice.
	bool waitForStep(int step, double seconds = 10)
	{
		return wait([=] { return runningStep() == step && isPointing(); }, seconds);
	}
	bool waitForGuideStep(int guide, int step, double seconds = 10)
	{
		return wait([=] { return runningGuide() == guide && runningStep() == step && isPointing(); }, seconds);
	}
	// The assertion leaves only this method if no finger appears. The calling test goes on, so a
	// caller that depends on the tap has to check its result.
	void tapTarget()
	{
		ASSERT_TRUE(wait(isPointing, 15)) << runningGuide() << " " << runningStep();
		tap(guides().getHighlightedArea().middle());
	}
	// Leaves the scene, as when the player is called into a fight, and closes all screens.
	void interruptGuide()
	{
		guides().leaveScene();
		the<UIMgr>().closeAllDlg();
		tick(1);
	}
	// This is the server's view of the player, used to read and change his stored data. It takes
	// the first player online, so there has to be one.
	Player &player() { return *server().onlinePlayers()[0]; }

	// Does what a new player would do next: taps where the finger points, or closes an open screen. Fights run
	// automatically.
	void followFinger()
	{
		// In a fight the next thing to tap may only appear when the monsters are dead, which takes
		// far longer than a screen in town.
		const double maxSeconds = the<Game>().isTown() ? 12 : 200;
		wait(
			[&] {
				// Called again at each check of the condition, since the fight may begin, or move
				// on to the next dungeon, during the wait.
				fightAutomatically();
				return isPointing() || findVisibleNode("newEquip") || findVisibleNode("btnNext") || findResultButton();
			},
			maxSeconds);
		// The finger has priority. If something else was found first, the finger still gets a
		// moment to appear before the choice below is made.
		wait(isPointing, 1.5);
		// Noted before the tap, because the tap may end the guide. If no guide runs, this adds a
		// 0, which no test looks for.
		startedGuides.insert(runningGuide());

		// Walking needs a drag, so a tap wouldn't finish this step. In the other cases the order
		// of the branches is the priority: finger, offered equipment, explanation, result button.
		// Closing the open screens is the last resort, and only in town.
		if(runningGuide() == GUIDE_MOVE_AND_ATTACK && runningStep() == 1)
			walkAhead();
		else if(isPointing())
			tap(guides().getHighlightedArea().middle());
		else if(findVisibleNode("newEquip"))
			tap("newEquip");
		else if(!the<Game>().isTown() && findVisibleNode("btnNext")) {
			// This is the explanation of the power slash, a quick-time event.
			tap("btnNext");
			tick(1);
			tap(Vec2{400, 300});
		} else if(const char *button = findResultButton())
			tap(button);
		else if(the<Game>().isTown())
			the<UIMgr>().closeAllDlg();
		tick(0.5);
	}
	std::set<int> startedGuides; // the guides that have run

	static void fightAutomatically()
	{
		// The hero may only be set going once the scene has been entered completely, and not
		// between two dungeons or after the fight is won.
		const auto &course = the<BattleCourse>();
		const bool isInFight = !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted() &&
							   !course.isPendingNextDungeon() && !course.isPassed();
		MainRole *hero = the<Game>().getMainRole();
		// In the first lesson the player has to walk and attack by hand. A hero who fights on his
		// own would take the steps away from him.
		if(isInFight && hero && runningGuide() != GUIDE_MOVE_AND_ATTACK)
			hero->brain->start();
	}
	// Drags the stick to the right and holds it until the guide has moved on to step 2. The touch
	// ends only afterwards, because the hero has to keep walking until then.
	void walkAhead()
	{
		const Vec2 stick = guides().getHighlightedArea().middle();
		the<Input>().touchBegan(1, stick);
		the<Input>().touchMoved(1, stick + Vec2{60, 0});
		wait([] { return runningStep() == 2; }, 30);
		the<Input>().touchEnded(1, stick);
	}
	// Accepts a task whose barrier is in the second place on the map.
	void acceptTaskInNewPlace()
	{
		constexpr int TASK_IN_SECOND_PLACE = 43000107, BARRIERS = 41000200;
		enterGame();
		the<GameCfg>().tutorial = true;
		DATA_CHAPTER_INFO chapter{.id = 1};
		// Barriers 41000201 to 41000203 get the evaluation 1, and 41000204 gets 0: it is open, but
		// not yet won.
		for(int number : {1, 2, 3, 4})
			chapter.barrier_infos.push_back(
				{.barrier_id = BARRIERS + number, .enable = 1, .evaluation = uint8_t(number < 4)});
		CampaignChapters chapters;
		chapters.chapter_infos.push_back(chapter);
		// The chapters are sent before the task, so that the task's barrier is already known when
		// its guide looks for it.
		player().push(chapters);
		player().push(PlayerTasks{.accepted_tasks = {{TASK_IN_SECOND_PLACE, TaskStatus::eAccepted}}});
	}
	// Restarts the game and logs in again.
	void restartGame()
	{
		// The role is kept over the restart, because finished guides are remembered for each role.
		// With another ID the player would see them all again.
		const ObjId role = the<RoleController>().getRoleID();
		the<GameMgr>().reset();
		tick(1);
		the<GameCfg>().loadAllTablesAtOnce();
		the<GameCfg>().tutorial = true;
		the<GameMgr>().gotoLoginScene();
		the<RoleController>().setRoleID(role);
		// Prepared before connect(), as the login waits for the connection.
		logInWhenConnected("tester", {});
		the<GameSocket>().connect();
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
		tick(GameMgr::FADE);
	}
	// The button that closes the results of a fight.
	const char *findResultButton()
	{
		// Screens in town use some of these names too, such as "btnExit" on the skill screen. They
		// must not be taken for the results of a fight.
		if(the<Game>().isTown() || the<UIMgr>().getShowingDlgs().empty())
			return nullptr;
		for(const char *button : {"btnContinue", "btnExit", "btnBack", "btnClose", "freeCard1"})
			if(findVisibleNode(button))
				return button;
		return nullptr;
	}
};

// Base for tests with a player who has already made progress. He is in the game when the test
// begins, so a test can call showGuide() at once, without enterGame().
class GrownGuideTest : public Grown<GuideTest> {
protected:
	GrownGuideTest() { the<GameCfg>().tutorial = true; }
	// Runs the guide up to the button that learns the third skill.
	void startSkillGuide()
	{
		// The first step passes without a tap, so the taps begin with step 2. Afterwards the
		// finger points at the learn button, which hasn't been tapped yet.
		guides().showGuide(GUIDE_SKILL);
		for(int step : {2, 3}) {
			ASSERT_TRUE(waitForStep(step)) << step;
			tapTarget();
		}
		ASSERT_TRUE(waitForStep(4));
	}
	// Starts the first of these guides, and taps where the finger points for as long as one of them runs.
	void followGuides(const std::vector<int> &guideIds, int maxTaps)
	{
		// The loop stops early if none of the listed guides runs, for example because the first is
		// already finished and refuses to start. Callers therefore check afterwards what has been
		// reached. The list must not be empty.
		guides().showGuide(guideIds[0]);
		for(; maxTaps > 0 && std::ranges::count(guideIds, runningGuide()); maxTaps--) {
			tapTarget();
			tick(1);
		}
	}
	void finishGuidesBeforeRewards()
	{
		// Finishing this step ends either guide, whether or not it has that many steps.
		constexpr int LAST_STEP = 12;
		for(int lesson : {GUIDE_EXP_DUNGEON, GUIDE_GENERAL}) {
			guides().showGuide(lesson);
			guides().finishStep(lesson, LAST_STEP);
		}
	}
	void activateBell()
	{
		constexpr int BELL_SOUL = 89020001;
		putIntoBag(player(), BELL_SOUL, 10);
		// For a weapon that the player doesn't have yet, this call activates it. The ten souls
		// have to be in the bag before.
		the<SacredWeaponController>().up_star(BELL);
		tick(1);
	}
	static constexpr int BELL = 30901;
};
}

// From the first fight, on the boat, to the end of the first chapter. See `followFinger`.
TEST_F(GuideTest, TheFingerLeadsThroughTheFirstChapter)
{
	constexpr int LAST_FIGHT = 43000115; // the last task of the chapter
	constexpr int LAST_GUIDE = 117;
	enterGame();
	// With these values the hero wins his fights without help, so the test depends on the guides
	// and not on luck.
	setAttributesFrom(
		player(), "test",
		{{BattleAttribute::hp, 50000}, {BattleAttribute::total_attack, 30000}, {BattleAttribute::hit, 5000}});
	the<GameCfg>().tutorial = true;
	the<SceneController>().enterScene(CREATE_ROLE_DUNGEON_ID);
	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_MOVE_AND_ATTACK && isPointing(); }, 30));
	const auto &tasks = the<TaskController>().getCurrentTasks();
	int actionsWithoutProgress = 0;
	auto lastInfo = guides().getCurGuideInfo();
	// Both conditions are needed. The task is also missing from the list before it has been
	// accepted, so its absence alone doesn't show that the chapter is finished.
	while(!startedGuides.contains(LAST_GUIDE) || tasks.contains(LAST_FIGHT)) {
		const auto info = guides().getCurGuideInfo();
		const bool isSameStep = info.guide == lastInfo.guide && info.step == lastInfo.step;
		// Counts actions that leave both guide and step unchanged, and starts again at 0 after a
		// change. The twelfth in a row counts as being stuck and fails the test, which would
		// otherwise run forever.
		actionsWithoutProgress = isSameStep ? actionsWithoutProgress + 1 : 0;
		ASSERT_LT(actionsWithoutProgress, 12) << "guide " << info.guide << ", step " << info.step;
		lastInfo = info;
		followFinger();
	}

	for(int guide : {1, 3, 4, 5, 6, 7, 10, 17, 24, 26, 29, 30, 32, 36, 38, 40, 43, 51, 57, 100, 117})
		EXPECT_TRUE(startedGuides.contains(guide)) << guide;
}

// The connection is cut at each new step. After reconnecting, the player must be able to continue.
TEST_F(GuideTest, PlayerCanContinueAfterADisconnectAtAnyStep)
{
	enterGame();
	setAttributesFrom(
		player(), "test",
		{{BattleAttribute::hp, 50000}, {BattleAttribute::total_attack, 30000}, {BattleAttribute::hit, 5000}});
	the<GameCfg>().tutorial = true;
	arriveInTown();
	std::set<std::pair<int, int>> interruptedSteps; // each with its guide
	for(int action = 0; action < 160 && !startedGuides.contains(GUIDE_DRAW); action++) {
		wait(isPointing, 3);
		// The insertion succeeds only the first time that a guide's step is seen, so each step is
		// cut off once. When it comes up again after the reconnect, followFinger() can finish it.
		if(isPointing() && interruptedSteps.insert({runningGuide(), runningStep()}).second) {
			player().line->disconnect();
			tick(1);
			EXPECT_FALSE(isPointing());
			the<GameSocket>().connect();
			ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }));
		}
		followFinger();
	}
	// Makes sure that the connection was really cut at many different steps. Otherwise a test that
	// hardly met the finger could still pass.
	EXPECT_GT(interruptedSteps.size(), 25u);

	for(int guide :
		{100, 101, int(GUIDE_LOAD_EQUIP), int(GUIDE_SKILL), 200, 102, 103, int(GUIDE_EQUIP_STRENGTHEN), 201})
		EXPECT_TRUE(startedGuides.contains(guide)) << guide;
}

// After the restart no message tells that the bag has been unlocked.
TEST_F(GuideTest, MissedEquipmentGuideStartsAfterARestart)
{
	constexpr int TROUSERS = 81400101;
	enterGame();
	the<GameCfg>().tutorial = true;
	// Opens the bag directly, so the client has the function without the message that would
	// normally announce it. The guide has to be found on arrival instead.
	the<RoleController>().setOpenFunctions({FunctionIDS::Pack});
	putIntoBag(player(), TROUSERS, 1);
	tick(1);
	// A guide that is already running could keep the equipment guide from starting.
	guides().close_cur_guide();
	arriveInTown();
	EXPECT_TRUE(wait([] { return runningGuide() == GUIDE_LOAD_EQUIP; }, 5));
}

TEST_F(GuideTest, FingerIgnoresATaskThatIsBeingHandedIn)
{
	constexpr int GUIDE_TO_HAND_IN = 101;
	enterGame();
	player().push(PlayerTasks{.accepted_tasks = {{FIRST_TASK, TaskStatus::eDeliverable}}});
	tick(0.1);
	the<GameCfg>().tutorial = true;
	arriveInTown();
	// From here on the replies are late, so the client still lists the task for a while after the
	// second tap has handed it in.
	setLatency(0.4);
	for(int number : {1, 2}) {
		ASSERT_TRUE(waitForGuideStep(GUIDE_TO_HAND_IN, number, 20)) << number;
		tapTarget();
	}

	tick(0.1);
	// Together with the tick before, this watches for 0.7 seconds, longer than the latency. The
	// guide must not start again for the same task in that time.
	EXPECT_FALSE(wait([] { return runningGuide() == GUIDE_TO_HAND_IN; }, 0.6));
}

TEST_F(GuideTest, FingerDoesNotSendAHeroWhoIsAlreadyWalkingToTheTask)
{
	constexpr int TALKING_TASK = 43000102;
	enterGame();
	the<GameCfg>().tutorial = true;
	player().push(PlayerTasks{.acceptable_tasks = {{TALKING_TASK, TaskStatus::eAcceptable}}});
	// The hero sets off on his own, so the finger must not ask for it at step 1. Step 2 follows
	// when he has arrived.
	EXPECT_FALSE(waitForStep(1, 3));
	EXPECT_TRUE(waitForStep(2)) << "the guide shows how to accept the task";

	// Closing the conversation puts the guide back to step 1. Now nobody is walking, so this time
	// the finger has to send the hero.
	NpcDialog::hideDlg();
	ASSERT_TRUE(waitForStep(1));
	tapTarget();
	EXPECT_TRUE(waitForStep(2)) << "the guide continues when the hero returns";
}

// The map is still animating the path to the new place.
TEST_F(GuideTest, FingerPointsAtAMapLocationThatWasJustUnlocked)
{
	acceptTaskInNewPlace();
	ASSERT_TRUE(waitForStep(3));
	// Opens the map without the tap that step 3 asks for. The guide has to notice the screen and
	// go on to step 4.
	the<Screens>().show("DungeonEntryUI");
	EXPECT_TRUE(waitForStep(4));
}

TEST_F(GuideTest, FingerPointsAtTheRightLocationAfterAWrongOneIsClosed)
{
	acceptTaskInNewPlace();
	ASSERT_TRUE(waitForStep(3));
	tapTarget();
	ASSERT_TRUE(waitForStep(4, 15));
	// The task's barrier is in the second place, so this is the wrong one.
	tap("serie1");
	ASSERT_TRUE(wait([] { return DungeonSeriesUI::getBuiltInstance(); }));
	EXPECT_FALSE(wait(isPointing, 3)) << "the finger doesn't point at a barrier in the wrong place";
	DungeonSeriesUI::closeDlg();
	// The guide must not have ended or moved on because of the detour: it points at the map again.
	EXPECT_TRUE(waitForStep(4));
}

TEST_F(GuideTest, GamepadTapsWhereTheFingerPoints)
{
	acceptTaskInNewPlace();
	ASSERT_TRUE(waitForStep(3));
	tapTarget();
	ASSERT_TRUE(waitForStep(4, 15));
	// A guide that forces the player leaves him a single control to choose. Here others are
	// available too, so the button has to pick the finger's target among them.
	ASSERT_FALSE(guides().isCurGuideForce()) << "the player may do something else";

	tick(0.5);
	the<Input>().padDown("buttonA");
	tick();
	the<Input>().padUp("buttonA");
	EXPECT_TRUE(wait([] { return DungeonSeriesUI::getBuiltInstance(); }));
}

TEST_F(GuideTest, NpcIntroducesHimselfWhileTheHeroApproaches)
{
	enterGame();
	the<GameCfg>().tutorial = true;
	player().push(PlayerTasks{.acceptable_tasks = {{FIRST_TASK, TaskStatus::eAcceptable}}});
	// Waits for the text alone, because the finger points at nothing while the hero is on his way.
	EXPECT_TRUE(wait([this] { return findVisibleNode("guideWords"); }, 3));
}

TEST_F(GuideTest, FirstFightTeachesWalkingThenAttacking)
{
	enterGame();
	the<GameCfg>().tutorial = true;
	the<SceneController>().enterScene(CREATE_ROLE_DUNGEON_ID);
	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_MOVE_AND_ATTACK && isPointing(); }, 30));
	// Counts the characters with something in their speech node, that is, those who are saying
	// something at the moment.
	const auto countSpeakers = [] {
		return std::ranges::count_if(the<Scene>().getObjs(),
									 [](Obj *obj) { return !obj->sayNode().getExtraChildren().empty(); });
	};
	EXPECT_EQ(countSpeakers(), 0) << "no character explains the attack yet";

	tick(1);
	std::set<std::string> goalAnimations;
	for(Obj *marker : the<Scene>().findObjsByType(ObjType::eSceneObj))
		goalAnimations.insert(marker->currentAnimation());
	// Comparing sets ignores how many markers play the same animation, but any other animation
	// would fail.
	EXPECT_EQ(goalAnimations, (std::set<std::string>{"down", "lv6"}));

	const Vec2 stick = guides().getHighlightedArea().middle();
	the<Input>().touchBegan(1, stick);
	// The stick is also moved 50 upwards. The hero must nevertheless keep his height, as the
	// comparison with `heroY` shows: this lesson only lets him walk sideways.
	the<Input>().touchMoved(1, stick + Vec2{60, 50});
	const float heroY = the<Game>().getMainRole()->position().y;
	ASSERT_TRUE(wait([] { return runningStep() == 2; }, 30));
	EXPECT_EQ(the<Game>().getMainRole()->position().y, heroY);
	EXPECT_EQ(countSpeakers(), 1);

	the<Input>().touchEnded(1, stick);
	tapTarget();
	ASSERT_TRUE(wait([] { return !runningGuide(); }));
	// The lesson restricts the controls. When it is over, the stick has to be visible and the hero
	// has to obey it again.
	EXPECT_TRUE(the<Huds>().getJoystick()->visible());
	EXPECT_FALSE(the<Game>().getMainRole()->mIgnoreJs);

	// The hero fights on his own from here, until the course of the fight brings up the next
	// guide.
	the<Game>().getMainRole()->brain->start();
	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_SKILL_ATTACK; }, 120)) << "the guide to skills follows";
	EXPECT_TRUE(wait([] { return !runningGuide(); }, 60));
}

TEST_F(GuideTest, EachStepIsReportedToTheServerOnce)
{
	enterGame();
	the<GameCfg>().tutorial = true;
	std::string reportedSteps;
	// Collects the last character of each report for this guide, so "cp_guide_step_1" adds "1".
	// The resulting string shows missing, repeated and swapped steps at once. This works as long
	// as the step numbers have a single digit.
	server().answer<ReportCheckpointReached>([&](Player &, const ReportCheckpointReached &report) {
		if(report.barrier_id == GUIDE_TO_FIRST_TASK)
			reportedSteps += report.check_point.back();
	});
	setLatency(0.1);
	arriveInTown();
	// Stops when the fight begins, because the guide to the first task ends there.
	for(int action = 0; action < 20 && the<Game>().isTown(); action++)
		followFinger();
	EXPECT_EQ(reportedSteps, "12346") << "step 5 is skipped, as the barrier is already selected";
}

// The player may still look at a screen, for example that of the last guide.
TEST_F(GuideTest, WalkToAnNpcIsReportedEvenIfAScreenWasOpen)
{
	constexpr int TALKING_TASK = 43000102, GUIDE_TO_TASK = 200;
	enterGame();
	the<GameCfg>().tutorial = true;
	MailUI::showDlg();
	ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance(); }));
	player().push(PlayerTasks{.acceptable_tasks = {{TALKING_TASK, TaskStatus::eAcceptable}}});
	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_TO_TASK; }));
	// Stops a walk that the hero may have begun on his own. The walk that counts is the one
	// started below, while the mail screen is still open.
	the<Game>().getMainRole()->stand();
	tick(2);
	the<TaskController>().findPathByTask(TALKING_TASK);
	ASSERT_TRUE(wait([] { return runningStep() == 2; }, 15));
	// Gives the report time to reach the server.
	tick();
	const auto report = server().lastReceived<ReportCheckpointReached>();
	ASSERT_TRUE(report);
	EXPECT_EQ(report->barrier_id, GUIDE_TO_TASK);
	EXPECT_EQ(report->check_point, "cp_guide_step_1");
}

TEST_F(GrownGuideTest, UrgentGuidesInterruptOnlyLessUrgentOnes)
{
	guides().showGuide(GUIDE_TOWER);
	EXPECT_EQ(runningGuide(), GUIDE_TOWER);
	guides().showGuide(GUIDE_SKILL);
	EXPECT_EQ(runningGuide(), GUIDE_SKILL) << "an urgent guide replaces another one";

	// GUIDE_DRAW and GUIDE_PVP are urgent and have to wait, while GUIDE_TOWER is dropped. Of those
	// waiting, the one refused last is taken first.
	for(int refused : {GUIDE_DRAW, GUIDE_PVP, GUIDE_TOWER})
		guides().showGuide(refused);
	guides().finishStep(GUIDE_DRAW, 1);
	EXPECT_EQ(runningStep(), 1) << "a step of another guide changes nothing";

	guides().finishStep(GUIDE_SKILL, 4);
	EXPECT_EQ(runningStep(), 5);

	guides().finishStep(GUIDE_SKILL, 5);
	tick(0.1);
	EXPECT_EQ(runningGuide(), GUIDE_PVP) << "the last refused guide starts first";

	// Closing leaves GUIDE_PVP unfinished. That is why it may be shown again further down, unlike
	// the finished GUIDE_SKILL.
	guides().close_cur_guide();
	arriveInTown();
	EXPECT_EQ(runningGuide(), GUIDE_DRAW) << "the guide that was refused earlier starts later";

	guides().close_cur_guide();
	guides().showGuide(GUIDE_SKILL);
	EXPECT_EQ(runningGuide(), 0) << "a finished guide doesn't start again";

	guides().showGuide(GUIDE_PVP);
	EXPECT_EQ(runningGuide(), GUIDE_PVP) << "an unfinished guide starts again";

	guides().close_cur_guide();
	// Only the role's ID changes, without a new login. That is enough, since finished guides are
	// looked up by role.
	the<RoleController>().setRoleID(ObjId(77));
	guides().showGuide(GUIDE_SKILL);
	EXPECT_EQ(runningGuide(), GUIDE_SKILL) << "another role gets the guide, too";
}

// The guide about generals lets the player do something else.
TEST_F(GrownGuideTest, LevelRewardGuideFollowsAnAbandonedGuide)
{
	guides().showGuide(GUIDE_EXP_DUNGEON);
	guides().finishStep(GUIDE_EXP_DUNGEON, 3);
	guides().showGuide(GUIDE_GENERAL);
	// The guide has to be under way before it is abandoned, or the mail screen would interrupt
	// nothing.
	ASSERT_TRUE(wait(isPointing));
	MailUI::showDlg();
	ASSERT_TRUE(wait([] { return runningGuide() != GUIDE_GENERAL; }));
	the<UIMgr>().closeAllDlg();
	arriveInTown();
	EXPECT_EQ(runningGuide(), GUIDE_TAKE_LEVEL_REWARD);
}

// The rewards of higher levels are on another page.
TEST_F(GrownGuideTest, FingerPointsAtTheFirstOfManyLevelRewards)
{
	finishGuidesBeforeRewards();
	tick(1);
	followGuides({GUIDE_TAKE_LEVEL_REWARD}, 3);
	// Three taps may be made, but they must lead to one claim and not to a claim for each reward
	// in the list.
	EXPECT_EQ(server().countReceived<ClaimLevelGift>(), 1);
}

TEST_F(GrownGuideTest, LevelRewardGuideRunsOnceIfTheRewardIsAlreadyTaken)
{
	constexpr int LEVEL = 10;
	finishGuidesBeforeRewards();
	// Takes the reward without the guide, so the guide finds nothing to claim when it starts.
	the<RewardController>().takeLevelGift(LEVEL);
	ASSERT_TRUE(wait([&] { return findVisibleNode("newEquip"); }));
	tap("newEquip");
	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_TAKE_LEVEL_REWARD; }));
	tapTarget();
	ASSERT_TRUE(waitForStep(2));
	tapTarget();
	EXPECT_TRUE(wait([] { return runningGuide() != GUIDE_TAKE_LEVEL_REWARD; }, 1));

	the<UIMgr>().closeAllDlg();
	// The arrival would bring back a guide that had only been interrupted. This one has to count
	// as finished.
	arriveInTown();
	tick(1);
	EXPECT_NE(runningGuide(), GUIDE_TAKE_LEVEL_REWARD);
}

// The player taps another icon before the finger appears.
TEST_F(GrownGuideTest, GuideStartsAgainLaterIfThePlayerOpensAnotherScreen)
{
	// One guide begins at the grid of functions, the other at the ring of icons.
	for(int guide : {GUIDE_ARENA, GUIDE_CAMP}) {
		guides().showGuide(guide);
		tap("xinfeng");
		// The guide has to give way to the mail screen by itself. It isn't finished by that, so it
		// comes back on the next arrival.
		ASSERT_TRUE(wait([&] { return runningGuide() != guide; }, 15)) << guide;
		the<UIMgr>().closeAllDlg();
		arriveInTown();
		EXPECT_EQ(runningGuide(), guide);
		guides().close_cur_guide();
		tick(1);
	}
}

TEST_F(GrownGuideTest, GuideContinuesIfTheIconIsTappedBeforeTheFingerAppears)
{
	guides().showGuide(GUIDE_SKILL);
	tick(0.4); // The ring of icons is still opening.
	ASSERT_FALSE(isPointing());
	// The player is faster than the finger. The guide must accept this tap as its own and continue
	// at step 3.
	tap("jineng");
	EXPECT_TRUE(waitForStep(3, 4));
}

TEST_F(GrownGuideTest, BetterEquipmentIsOfferedAndPutOn)
{
	constexpr int WORSE_COAT = 81310101, WORN_COAT = 81310303, WORSE_HAT = 81200101, HAT = 81200202;
	// Both places are taken, so each new item has to be compared with something the hero wears.
	wearNewItem(player(), WORN_COAT, 0);
	wearNewItem(player(), HAT, 0);
	tick();
	putIntoBag(player(), WORSE_COAT, 1);
	tick(1);
	EXPECT_NE(runningGuide(), GUIDE_GET_EQUIP) << "a worse coat isn't offered";

	putIntoBag(player(), BETTER_COAT, 1);
	for(int worse : {WORSE_COAT, WORSE_HAT}) // These stay in the bag, though they arrive with the better coat.
		putIntoBag(player(), worse, 1);
	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_GET_EQUIP; }));
	ASSERT_TRUE(wait([&] { return findVisibleNode("newEquip"); }));
	// The offer is open but not yet accepted. It has to vanish with the connection, and must not
	// be forgotten.
	player().line->disconnect();
	tick(1);
	EXPECT_FALSE(findVisibleNode("newEquip"));

	the<GameSocket>().connect();
	ASSERT_TRUE(wait([&] { return findVisibleNode("newEquip"); })) << "the coat is offered again after the reconnect";
	tap("newEquip");
	tick(1);
	// Checked first, because the next line would otherwise use an empty place.
	ASSERT_TRUE(player().data<Wardrobe>().wornItemAt(EquipSubtype::eCloth));
	EXPECT_EQ(player().data<Wardrobe>().wornItemAt(EquipSubtype::eCloth)->goods_id, BETTER_COAT);
	EXPECT_EQ(player().data<Wardrobe>().wornItemAt(EquipSubtype::eHat)->goods_id, HAT);
	EXPECT_NE(runningGuide(), GUIDE_GET_EQUIP);
}

// If the hero walked to his next task at once, he would leave the team.
TEST_F(GrownGuideTest, HeroWalksToHisTaskOnlyAfterLeavingTheTeam)
{
	the<MultiCopyController>().createRoom(41030101);
	// While the team's room is open, nothing may take the player away from it.
	ASSERT_TRUE(wait([] { return the<Screens>().isInterruptionBlocked(); }));
	player().push(PlayerTasks{.acceptable_tasks = {{43000120, TaskStatus::eAcceptable}}});
	putIntoBag(player(), BETTER_COAT, 1);
	ASSERT_TRUE(wait([&] { return findVisibleNode("newEquip"); }));
	tap("newEquip");
	// Long enough for the hero to set off, if accepting the coat wrongly sent him to his task.
	tick(5);
	EXPECT_TRUE(the<Screens>().isInterruptionBlocked());

	// Closing the screens leaves the team, so the walk that was held back has to begin now.
	the<UIMgr>().closeAllDlg();
	EXPECT_TRUE(wait([] { return the<Game>().getMainRole()->path.isFindingPath(); }, 1));
}

TEST_F(GrownGuideTest, TheFingerLeadsThroughTheFirstDraws)
{
	constexpr struct {
		int guide, lastStep;
	} cases[] = {{GUIDE_DRAW, 6}, {GUIDE_DRAW_GOLDEN, 5}};
	for(auto &[guide, lastStep] : cases) {
		guides().showGuide(guide);
		for(int number = 1; number <= lastStep; number++) {
			ASSERT_TRUE(waitForStep(number, 15)) << guide << " " << number;
			tapTarget();
		}
		tick(1);
		// The type in the request tells the two draws apart: 1 for GUIDE_DRAW and 3 for
		// GUIDE_DRAW_GOLDEN.
		EXPECT_EQ(server().lastReceived<DrawLottery>()->type, guide == GUIDE_DRAW ? 1 : 3);
	}

	EXPECT_EQ(server().countReceived<DrawLottery>(), 2);
	EXPECT_TRUE(the<Screens>().findScreen("EquipUI")) << "the guide ends where the jade is inlaid";
}

// The guide is interrupted and later begins again.
TEST_F(GrownGuideTest, FingerNeverLeadsToADrawThatCostsSomething)
{
	// Each guide is paired with the balance that a draw of its kind would reduce: coins for the
	// first, gold for the second.
	const std::pair<int, int (RoleController::*)() const> cases[] = {
		{GUIDE_DRAW, &RoleController::get_coin},
		{GUIDE_DRAW_GOLDEN, &RoleController::get_gold},
	};
	for(auto &[guide, getBalance] : cases) {
		followGuides({guide}, 4);
		interruptGuide();
		// Read after the interruption, because the second run is the critical one: the free draw
		// may be used up by then, and the finger must not lead to another.
		const int balanceBefore = (the<RoleController>().*getBalance)();
		followGuides({guide}, 9);
		EXPECT_EQ((the<RoleController>().*getBalance)(), balanceBefore) << guide;
		EXPECT_NE(runningGuide(), guide);

		the<UIMgr>().closeAllDlg();
		tick(1);
	}
	// Unchanged balances would prove nothing if the guides hadn't drawn at all.
	EXPECT_GE(server().countReceived<DrawLottery>(), 2);
}

TEST_F(GrownGuideTest, FingerLeadsThroughTheExpeditionThenToTheLamp)
{
	::giveGeneral(player(), 1, 1, 1).fight = 1;
	const auto follow = [this](int guide, int first, int last) {
		for(int number = first; number <= last; number++) {
			ASSERT_TRUE(waitForGuideStep(guide, number, 15))
				<< guide << " " << number << ", not " << runningGuide() << " " << runningStep();
			// The position is stored, because the finger may move on after the first tap. The
			// second tap has to hit the same place again.
			const Vec2 target = guides().getHighlightedArea().middle();
			for(int taps = 0; taps < 2; taps++) { // The second tap must not undo the first.
				tap(target);
				wait([] { return false; }, 0.1); // With latency the reply hasn't arrived yet.
			}
		}
	};

	guides().showGuide(GUIDE_EXPEDITION);
	follow(GUIDE_EXPEDITION, 1, 7);
	ASSERT_TRUE(wait([] {
		return the<Game>().getSceneType() == SceneType::stExpedition && the<SceneEntry>().isEnterSceneCompleted();
	}));
	tick(3);
	// Wins the fight at once, since only the guides before and after it matter here.
	for(Obj *monster : the<Scene>().findObjsByType(ObjType::eMonster))
		monster->forceDeath();
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("ExpeditionResultUI"); }));
	tick(1);
	tap("btnBack");
	// This guide isn't requested: it has to start by itself after the fight, and is picked up at
	// its second step.
	follow(GUIDE_EXPEDITION_SUBGUIDE, 2, 8);
	tick(1);
	EXPECT_GT(player().data<Generals>().owned[1].upgrade_exp, 0);

	tap(Vec2{1, 1});
	tick(5);
	EXPECT_FALSE(the<UIMgr>().getShowingDlgs().empty()) << "the screen stays open after the guide";

	the<UIMgr>().closeAllDlg();
	guides().close_cur_guide();
	guides().showGuide(GUIDE_GUARD_BARRIER);
	follow(GUIDE_GUARD_BARRIER, 1, 3);
	EXPECT_TRUE(wait([] { return the<Game>().getSceneType() == SceneType::stGuardDungeon; }));
}

TEST_F(GrownGuideTest, InterruptedGuideAboutGeneralsContinuesLater)
{
	constexpr int GENERALS_SPIRIT = 87010001;
	putIntoBag(player(), GENERALS_SPIRIT, 10);
	tick(1);
	followGuides({GUIDE_GENERAL}, 4);
	// Refers to the server's own data, so the check at the end sees what the second run has
	// changed.
	const auto &ownedGenerals = player().data<Generals>().owned;
	ASSERT_EQ(ownedGenerals.size(), 1u);

	interruptGuide();
	followGuides({GUIDE_GENERAL}, 9);
	EXPECT_EQ(ownedGenerals.begin()->second.fight, 1);
}

TEST_F(GrownGuideTest, InterruptedBellGuideContinuesLater)
{
	constexpr int BELL_SOUL = 89020001;
	putIntoBag(player(), BELL_SOUL, 10);
	tick(1);
	followGuides({GUIDE_SACRED_WEAPON_1}, 3);
	const auto &weapons = the<SacredWeaponController>();
	ASSERT_TRUE(weapons.get_sacred_weapon_info(BELL));

	interruptGuide();
	// The bell is already activated, so the guide must skip that part and lead to putting it to
	// use.
	followGuides({GUIDE_SACRED_WEAPON_1}, 6);
	EXPECT_EQ(weapons.get_sacred_weapon_info(BELL)->slot, 1);

	interruptGuide();
	followGuides({GUIDE_SACRED_WEAPON_1}, 2);
	EXPECT_EQ(runningStep(), 11) << "the guide continues at the missing material";
}

// Otherwise the later guide would lead to an empty list of generals, or to a bell that isn't activated.
TEST_F(GrownGuideTest, UnfinishedGuideRunsBeforeAGuideThatDependsOnIt)
{
	constexpr int GENERALS_SPIRIT = 87010001, BELL_SOUL = 89020001;
	const struct {
		int missed, maxTaps, later; // the game is closed after one tap, after two, and so on up to `maxTaps`
	} cases[] = {
		{GUIDE_GENERAL, 5, GUIDE_EXPEDITION},
		{GUIDE_SACRED_WEAPON_1, 2, GUIDE_SACRED_WEAPON_6},
	};
	int role = 70; // a new role each time, without any progress
	for(auto &testCase : cases)
		for(int taps = 1; taps <= testCase.maxTaps; taps++) {
			SCOPED_TRACE(std::to_string(testCase.missed) + ", after " + std::to_string(taps));
			// The server's data doesn't depend on the role's ID that is set below, so the last
			// round's generals and weapons have to be removed separately.
			player().data<Generals>() = {};
			player().data<SacredWeapons>() = {};
			for(int goods : {GENERALS_SPIRIT, BELL_SOUL})
				putIntoBag(player(), goods, 10);
			tick(1);

			// Counts up from 70: the first case uses the roles 71 to 75, the second 76 and 77.
			role++;
			the<RoleController>().setRoleID(ObjId(role));
			followGuides({testCase.missed}, taps);
			// The guide must still be unfinished here, or the restart would interrupt nothing.
			ASSERT_EQ(runningGuide(), testCase.missed);
			restartGame();
			EXPECT_NE(runningGuide(), testCase.missed);

			// The request for the later guide has to bring up the missed one, which neither the
			// restart nor the login has started.
			followGuides({testCase.later}, 3);
			ASSERT_EQ(runningGuide(), testCase.missed);

			followGuides({testCase.missed}, 12);
			the<UIMgr>().closeAllDlg();
			tick(1);
			// Two ways are accepted: the later guide starts when the screens close, or at the
			// latest on arrival in town.
			if(runningGuide() != testCase.later)
				arriveInTown();
			EXPECT_EQ(runningGuide(), testCase.later) << "the later guide follows";

			guides().close_cur_guide();
			if(testCase.missed == GUIDE_GENERAL)
				EXPECT_EQ(player().data<Generals>().owned[1].fight, 1);
			else
				EXPECT_TRUE(the<SacredWeaponController>().get_sacred_weapon_info(BELL));
		}
}

TEST_F(GrownGuideTest, GuidesSkipWhatThePlayerHasAlreadyDone)
{
	constexpr int GENERALS_SPIRIT = 87010001;
	putIntoBag(player(), GENERALS_SPIRIT, 10);
	tick(1);
	for(int role : {70, 71}) { // Finished guides are stored for each role, so they begin again for the second.
		the<RoleController>().setRoleID(ObjId(role));
		// In the second round the player already has his general, so the guide must get to its end
		// without another one.
		followGuides({GUIDE_GENERAL}, 12);
		EXPECT_EQ(player().data<Generals>().owned.begin()->second.fight, 1);
		guides().close_cur_guide();
		followGuides({GUIDE_SKILL}, 4);
		EXPECT_NE(runningGuide(), GUIDE_SKILL);
		guides().close_cur_guide();
	}
}

// The hero's level is too low to upgrade the fourth skill.
TEST_F(GrownGuideTest, FingerPointsAtAnotherSkillIfTheFourthCannotBeUpgraded)
{
	constexpr int LEVEL = 8, COINS = 50000;
	makeAdvanced(player(), LEVEL, COINS);
	tick(1);
	for(auto &[id, skill] : the<SkillController>().get_all_skill_infos())
		the<SkillController>().activate_skill(id);
	tick(2);
	// Starts the guide as in the game, by the delivery of a task. The call below then finds it
	// already running.
	player().push(TaskDelivered{0, 43010102});
	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_SKILL_2; }));
	followGuides({GUIDE_SKILL_2}, 5);
	EXPECT_NE(runningGuide(), GUIDE_SKILL_2);
	// The finger still has to lead to an upgrade that the server receives, and to only one.
	EXPECT_EQ(server().countReceived<UpgradeSkill>(), 1);
}

TEST_F(GrownGuideTest, FingerPointsAtTheFourthSkillIfItCanBeUpgraded)
{
	constexpr int FOURTH_SKILL = 30104;
	for(auto &[id, skill] : the<SkillController>().get_all_skill_infos())
		the<SkillController>().activate_skill(id);
	tick(2);
	followGuides({GUIDE_SKILL_2}, 5);
	ASSERT_EQ(server().countReceived<UpgradeSkill>(), 1);
	// The count alone wouldn't show which skill the finger had chosen.
	EXPECT_EQ(server().lastReceived<UpgradeSkill>()->id, FOURTH_SKILL);
}

TEST_F(GrownGuideTest, GuideContinuesWhenADialogOnTopIsClosed)
{
	followGuides({GUIDE_GENERAL}, 3);
	const int interruptedStep = runningStep();
	const std::function<void()> openDialogs[] = {
		[] { GeneralSkillInfoUI::showDlg(*the<SkillCfg>().getSkillLevel(31001, 2)); },
		[] { showAlert(AlertOK{}); },
	};
	for(auto &openDialog : openDialogs) {
		openDialog();
		tick(3);
		// The finger hides as long as something covers its control, but the guide keeps its step.
		EXPECT_FALSE(isPointing());
		// Both kinds are closed in each round, whichever of them was opened.
		GeneralSkillInfoUI::closeDlg();
		hideAlert();
		EXPECT_TRUE(waitForGuideStep(GUIDE_GENERAL, interruptedStep, 3));
	}
}

TEST_F(GrownGuideTest, TheFingerLeadsToWhereSoulsAreFound)
{
	activateBell();
	followGuides({GUIDE_SACRED_WEAPON_7}, 6);
	EXPECT_TRUE(the<Screens>().findScreen("EliteDungeonUI"));
}

TEST_F(GrownGuideTest, FingerLeadsToAMissingMaterialAndBack)
{
	constexpr int FIRST_BARRIER = 41000201, BARRIER_WITH_WICKS = 41000204;
	// Winning barriers and activating the bell would start guides of their own, so guides are
	// switched off until the player is prepared.
	the<GameCfg>().tutorial = false;
	// Reports the four barriers from 41000201 to 41000204 in order, with a pause for the server's
	// reply after each.
	for(int barrier = FIRST_BARRIER; barrier <= BARRIER_WITH_WICKS; barrier++) {
		the<GameSocket>().send(ReportBarrierWon{.barrier_id = barrier, .evaluation = 3});
		tick(0.2);
	}
	activateBell();
	guides().close_cur_guide();
	the<UIMgr>().closeAllDlg();
	tick(1);
	the<GameCfg>().tutorial = true;
	followGuides({GUIDE_SACRED_WEAPON_6}, 15);
	EXPECT_FALSE(the<SacredWeaponController>().get_sacred_weapon_info(BELL)->materials.empty());
}

TEST_F(GrownGuideTest, FingerShowsHowToInsertAllMaterialsOfTheBell)
{
	constexpr int WICK = 89030101, STONE = 89030102;
	putIntoBag(player(), WICK, 2);
	putIntoBag(player(), STONE, 1);
	activateBell();
	followGuides({GUIDE_SACRED_WEAPON_6}, 8);
	// Two wicks and one stone make three materials, so nothing may be left in the bag.
	EXPECT_EQ(the<SacredWeaponController>().get_sacred_weapon_info(BELL)->materials.size(), 3u);
}

// Otherwise the player could tap nothing but the button that is refused.
TEST_F(GrownGuideTest, GuideEndsIfTheServerRefusesTheMaterial)
{
	constexpr int WICK = 89030101;
	putIntoBag(player(), WICK, 2);
	activateBell();
	// Replaces the server's usual reply. A `ret` of 1 tells the client that the material was
	// refused.
	server().answer<InsertSacredMaterial>(
		[](Player &, const InsertSacredMaterial &) { return SacredMaterialInserted{.ret = 1}; });
	followGuides({GUIDE_SACRED_WEAPON_6}, 3);
	// Shows that the guide got as far as the request, and didn't end for another reason before.
	EXPECT_TRUE(server().lastReceived<InsertSacredMaterial>());
	EXPECT_NE(runningGuide(), GUIDE_SACRED_WEAPON_6);
}

// An earlier guide may just have led the player into this trial.
TEST_F(GrownGuideTest, FingerAvoidsATrialOnCooldown)
{
	constexpr int TRIAL = 4, COOLDOWN_SECONDS = 300;
	// Uses the same clock as the game, so the trial stays closed for the next 300 seconds.
	player().data<TrialRecord>().cooldownEnds[TRIAL] = the<WallClock>().now() + COOLDOWN_SECONDS;
	// Both guides are listed, because the first may lead into the second. The taps go on across
	// the change.
	followGuides({GUIDE_ATTACK_FORM, GUIDE_ATTACK_FORM_2}, 12);
	EXPECT_EQ(server().countReceived<EnterTrialDungeon>(), 0);
	EXPECT_EQ(server().countReceived<TryFormationStep>(), 1);
}

// The player was sent to sweep for a material. He can't continue the guide without it.
TEST_F(GrownGuideTest, TheFingerWaitsForAllRunsOfTheSweep)
{
	constexpr int BARRIER = 41000201;
	const auto &sweep = the<CampaignSweep>();
	the<GameCfg>().tutorial = false; // Otherwise the guide of a task would start.
	guides().close_cur_guide();
	the<GameSocket>().send(ReportBarrierWon{.barrier_id = BARRIER, .evaluation = 3});
	DungeonSweepUI::showDlg({.number = BARRIER});
	tick(1);
	tap("btn3Times");
	the<GameCfg>().tutorial = true;
	guides().showGuide(GUIDE_SACRED_WEAPON_6);
	// Jumps to the choice of runs, because the screen for the sweep is already open.
	guides().finishStep(GUIDE_SACRED_WEAPON_6, 10);
	tapTarget();
	ASSERT_TRUE(wait([&] { return sweep.isSweeping(); }));
	tick(1);
	EXPECT_FALSE(isPointing());

	tap("btnStartSweep"); // This would stop the sweep, but the guide blocks the button.
	while(sweep.isSweeping()) {
		// The guide has to stay at this step during all three runs. Moving on after the first
		// would send the player back too early.
		ASSERT_EQ(runningStep(), 11);
		tick(0.1);
	}
	// Confirms that the tap on the button during the sweep didn't get through.
	EXPECT_EQ(server().countReceived<StopBarrierSweep>(), 0);
	EXPECT_TRUE(waitForStep(12));
}

TEST_F(GrownGuideTest, FingerShowsHowToServeTheFirstBarracksGuests)
{
	followGuides({GUIDE_CAMP}, 9);
	EXPECT_TRUE(barracksOf(player()).visitors.empty());
	EXPECT_FALSE(the<Screens>().findScreen("CampUI")) << "the guide also leads out of the barracks";
}

TEST_F(GrownGuideTest, InterruptedBarracksGuideContinuesLater)
{
	setLatency(0.3); // The guide must not skip a guest who hasn't arrived yet.
	followGuides({GUIDE_CAMP}, 2);
	// Both guests have to be there still, or the second run would have nobody to serve.
	ASSERT_EQ(barracksOf(player()).visitors.size(), 2u);
	ASSERT_EQ(runningGuide(), GUIDE_CAMP);
	interruptGuide();
	followGuides({GUIDE_CAMP}, 5);
	EXPECT_TRUE(barracksOf(player()).visitors.empty());
}

// The last step only closes the screen, so the guide is over however the screen closes.

TEST_F(GrownGuideTest, GuideEndsWhenItsLastScreenCloses)
{
	const std::function<void()> waysToLeave[] = {
		[] { the<UIMgr>().closeAllDlg(); },
		[] { // The player is called into a fight.
			guides().leaveScene();
			the<UIMgr>().closeAllDlg();
		},
	};
	int role = 70; // a new role for each way, which has seen no guide yet
	for(auto &leave : waysToLeave) {
		role++;
		the<RoleController>().setRoleID(ObjId(role));
		for(auto &guide : allGuides()) {
			// Steps are counted from 1, so the number of steps is also the number of the last one.
			const int lastStep = guide.steps.size();
			const std::string &screen = guide.steps.back().screen;
			if(!guide.function || !guide.steps.back().closesScreen())
				continue;

			SCOPED_TRACE(screen);
			guides().showGuide(guide.id);
			// The screen is opened directly and the step before the last is finished by hand, so
			// the guide needn't be played through.
			the<Screens>().show(screen);
			ASSERT_TRUE(wait([&] { return isDialogOpen(screen); }));
			guides().finishStep(guide.id, lastStep - 1);
			ASSERT_TRUE(waitForGuideStep(guide.id, lastStep));

			leave();
			tick(1);
			// An interrupted guide would come back on arrival. This one must not, since its only
			// remaining step was to close the screen.
			arriveInTown();
			tick(1);
			EXPECT_NE(runningGuide(), guide.id);
			// Another guide may have started instead, and would be in the way of the next one in
			// the loop.
			guides().close_cur_guide();
		}
	}
}

// Otherwise the guide's screen would show for a moment, until the fight begins.
TEST_F(GrownGuideTest, WaitingGuideDoesNotStartWhileAFightIsLoading)
{
	guides().showGuide(GUIDE_ELITE_DUNGEON);
	guides().showGuide(GUIDE_EQUIP_UPGRADE_SUBGUIDE); // has to wait
	arriveInTown();
	for(int number : {1, 2}) {
		ASSERT_TRUE(waitForStep(number)) << number;
		tapTarget();
	}

	ASSERT_TRUE(waitForStep(3));
	// Delays the start of the fight, so that there is time for the waiting guide to appear by
	// mistake.
	setLatency(1);
	tapTarget();
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("EquipUI") || !the<Game>().isTown(); }, 10));
	EXPECT_FALSE(the<Game>().isTown());
}

// This trial is open on Tuesdays, Fridays and Sundays.
TEST_F(GrownGuideTest, GuideToATrialWaitsForTheDayItOpens)
{
	advanceToTuesdayEvening();
	// Moves the clock from Tuesday evening to the next noon, which is on Wednesday, when the trial
	// is closed.
	the<WallClock>().advance(the<Days>().realSecondsUntil(12));
	the<Event>().Trigger(SHOW_OPEN_FUNCTION_GUIDE, int(FunctionIDS::TrialBarrier_QILIN));
	tick(1);
	arriveInTown();
	tick(1);
	EXPECT_NE(runningGuide(), GUIDE_TRIAL_DUNGEON_QILIN);

	restartGame();
	// The guide was requested before the restart and isn't requested again, so it has to be
	// remembered until an open day.
	advanceToTuesdayEvening();
	arriveInTown();
	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_TRIAL_DUNGEON_QILIN; }));
	followGuides({GUIDE_TRIAL_DUNGEON_QILIN}, 4);
	EXPECT_TRUE(wait([] { return the<Game>().getSceneType() == SceneType::stTrialDungeon; }));
}

TEST_F(GrownGuideTest, FeedingGuideWaitsUntilThePlayerHasFodder)
{
	guides().showGuide(GUIDE_ON_MOUNT);
	for(int number : {6, 7})
		guides().finishStep(GUIDE_ON_MOUNT, number);
	guides().close_cur_guide();
	// The test depends on an empty supply: with fodder in the bag the feeding guide could start at
	// once.
	ASSERT_EQ(countInBag(MOUNT_FODDER), 0);

	arriveInTown();
	EXPECT_NE(runningGuide(), GUIDE_ON_MOUNT_SUBGUIDE);

	guides().close_cur_guide();
	putIntoBag(player(), MOUNT_FODDER, 1);
	// Lets the client learn of the fodder before the arrival, when the guide is chosen.
	tick();
	arriveInTown();
	EXPECT_EQ(runningGuide(), GUIDE_ON_MOUNT_SUBGUIDE);
}

TEST_F(GrownGuideTest, WingGuideRestartsUntilThePlayerHasTheWings)
{
	const auto tapStep = [this](int number) {
		ASSERT_TRUE(waitForGuideStep(GUIDE_TRIAL_WING, number)) << number;
		tapTarget();
	};

	guides().showGuide(GUIDE_TRIAL_WING);
	tapStep(2);
	ASSERT_TRUE(waitForStep(3));
	// Leaves the screen before step 3 has been carried out, so the guide has to begin again at
	// step 2.
	the<UIMgr>().closeAllDlg();
	tapStep(2);
	tapStep(3);
	ASSERT_TRUE(waitForStep(4));
	// Now step 3 has been carried out. The same kind of interruption ends the guide for good, and
	// the arrival must not bring it back.
	guides().leaveScene();
	the<UIMgr>().closeAllDlg();
	arriveInTown();
	tick(1);
	EXPECT_NE(runningGuide(), GUIDE_TRIAL_WING);
}

TEST_F(GrownGuideTest, GuideEndsWhenThePlayerSearchesForAnOpponent)
{
	guides().showGuide(GUIDE_PVP);
	// Follows the finger until the entry screen is there. The loop also stops if the guide ends
	// early, which the check after it would reveal.
	while(runningGuide() == GUIDE_PVP && !PvpEntry::getBuiltInstance()) {
		ASSERT_TRUE(wait(isPointing));
		tapTarget();
		tick(1);
	}
	EXPECT_EQ(runningGuide(), GUIDE_PVP) << "the guide shows the rules";

	tap("btnMatch");
	EXPECT_TRUE(wait([] { return runningGuide() != GUIDE_PVP; }, 2));
	EXPECT_EQ(the<PvpController>().matching_state(), MatchingStateType::waiting);
}

// The text covers the button that founds a new guild.
TEST_F(GrownGuideTest, TextAboutGuildsDisappearsWithTheNextTouch)
{
	guides().showGuide(GUIDE_UNION);
	ASSERT_TRUE(waitForStep(2));
	tapTarget();
	ASSERT_TRUE(wait([&] { return runningStep() == 3 && findVisibleNode("guideWords"); }));
	tapRow("nodeList", 2);
	tick(1);
	EXPECT_FALSE(findVisibleNode("guideWords"));
	EXPECT_TRUE(isPointing()) << "the finger points at the button to join";

	the<UIMgr>().closeAllDlg(); // The player doesn't have to join.
	ASSERT_TRUE(wait([] { return runningGuide() != GUIDE_UNION; }));
	tick();
	// Step 2 remains the last one reported: leaving without joining a guild must not count as
	// finishing step 3.
	EXPECT_EQ(server().lastReceived<ReportCheckpointReached>()->check_point, "cp_guide_step_2");
}

TEST_F(GrownGuideTest, OnlyTheLearnButtonCanBeTappedUntilTheSkillIsLearnt)
{
	// Gives the hero somewhere to go, so that the test can see whether he sets off too early.
	player().push(PlayerTasks{.acceptable_tasks = {{43000120, TaskStatus::eAcceptable}}});
	tick();
	startSkillGuide();
	// Skills may have been learnt during the preparation, so the test compares with this count
	// instead of expecting 1.
	const int requestsBefore = server().countReceived<LearnSkill>();
	for(int taps = 0; taps < 3; taps++)
		tap("btnExit");
	tick(1);
	EXPECT_TRUE(TalentAndSkillUI::getBuiltInstance());
	EXPECT_TRUE(findVisibleNode("btnSkillActivate"));

	setLatency(0.5);
	tapTarget();
	ASSERT_TRUE(waitForStep(5));
	// The guide has reached step 5, but the reply is still on its way. The stored skill holds the
	// hero back until it arrives.
	EXPECT_TRUE(guides().get_guide_skill_id()) << "the hero doesn't walk away before the reply";
	EXPECT_EQ(server().countReceived<LearnSkill>(), requestsBefore + 1);

	tapTarget();
	ASSERT_TRUE(wait([] { return !TalentAndSkillUI::getInstance() && runningGuide() != GUIDE_SKILL; }));
	EXPECT_TRUE(wait([] { return the<Game>().getMainRole()->path.isFindingPath(); }, 0.5))
		<< "the hero walks to the next task";
}

TEST_F(GrownGuideTest, GuideEndsIfTheScreenClosesBeforeTheReply)
{
	startSkillGuide();
	setLatency(1);
	tapTarget();
	// Ends 0.2 seconds before the latency has passed, so the screen is closed while the request is
	// unanswered.
	tick(0.8);
	tap("btnExit");
	EXPECT_TRUE(wait([] { return runningGuide() != GUIDE_SKILL; }, 3));
	// The late reply arrives during this time, and must not revive the guide.
	tick(10);
	EXPECT_NE(runningGuide(), GUIDE_SKILL);
}

// After any interruption the guide continues or ends, so that the player is never stuck.
TEST_F(GrownGuideTest, PlayerIsNeverStuckAfterAnInterruptedGuide)
{
	const struct {
		const char *description;
		std::function<void()> interrupt;
		int stepAfterwards; // 0 if the guide has ended
	} cases[] = {
		{"the server refuses",
		 [&] {
			 server().answer<LearnSkill>([](Player &, const LearnSkill &) { return SkillLearned{.ret = 1}; });
			 tapTarget();
		 },
		 0},
		{"the guide's screen closes", [] { TalentAndSkillUI::closeDlg(); }, 2},
		{"the control disappears",
		 [] { TalentAndSkillUI::getBuiltInstance()->node("btnSkillActivate").setVisible(false); }, 5},
		{"the control and the exit button disappear",
		 [] {
			 // If only the learn button is hidden, the guide can go on to step 5, which leads out
			 // of the screen. Without the exit button it has nothing left to point at, and must
			 // end.
			 for(auto *control : {"btnSkillActivate", "btnExit"})
				 TalentAndSkillUI::getBuiltInstance()->node(control).setVisible(false);
		 },
		 0},
		{"another screen opens",
		 [&] {
			 MailUI::showDlg();
			 // Opening the mail has to close the skill screen. The test waits for both, so that
			 // the mail isn't closed too early.
			 ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance() && !TalentAndSkillUI::getInstance(); }));
			 tick(0.5);
			 MailUI::closeDlg();
		 },
		 2},
		{"the connection is lost", [&] { player().line->disconnect(); }, 0},
	};
	// Each round begins at the learn button again. The lost connection has to stay the last case,
	// because nothing reconnects the player afterwards.
	for(auto &testCase : cases) {
		SCOPED_TRACE(testCase.description);
		the<UIMgr>().closeAllDlg();
		tick(1);
		startSkillGuide();
		testCase.interrupt();
		tick(4);
		// If another guide has started in the meantime, this also counts as 0, since only the
		// skill guide's step matters.
		EXPECT_EQ(runningGuide() == GUIDE_SKILL ? runningStep() : 0, testCase.stepAfterwards);
		guides().close_cur_guide();
	}
}
