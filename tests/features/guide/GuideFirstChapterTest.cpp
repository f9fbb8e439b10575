/*
 * Plays the opening of the game, from the first fight to the guides in town, as somebody who does
 * whatever the finger shows. The core is followFinger: it waits until there is something to do,
 * notes the running guide in startedGuides and performs one action. Longer tests repeat it under a
 * limit, so that a stuck guide makes them fail instead of run on, and then look up in
 * startedGuides what has run. The last fixture begins inside the first fight and checks its two
 * lessons, walking and attacking.
 */
#include "engine/Input.h"
#include "features/guide/GuideTest.h"
#include "features/task/TaskController.h"
#include "gameserver/Strength.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "net/messages/pt_13.h"
#include "scene/BattleCourse.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"

// The first chapter, played by somebody who only follows the finger.
class GuideFirstChapterTest : public NewcomerGuideTest {
protected:
	GuideFirstChapterTest()
	{
		// enough for every fight in the chapter
		setAttributesFrom(
			player(), "test",
			{{BattleAttribute::hp, 50000}, {BattleAttribute::total_attack, 30000}, {BattleAttribute::hit, 5000}});
	}
	// Enters the first fight, on the boat.
	void enterFirstFight()
	{
		the<SceneController>().enterScene(CREATE_ROLE_DUNGEON_ID);
		// Waits for the finger as well as the guide, because walkAhead takes the position of the
		// joystick from the finger.
		ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_MOVE_AND_ATTACK && isPointing(); }, 30));
	}
	// Does what a new player would do next: taps where the finger points, or closes an open screen. Fights run
	// automatically.
	void followFinger()
	{
		waitForSomethingToDo();
		// Without a running guide this adds 0, which doesn't matter, as the tests look up
		// particular ids.
		startedGuides.insert(runningGuide());

		// The first step wants a drag, not a tap, so it comes before the general case. The order
		// of the other branches matters too: if the finger points somewhere, an offer or a result
		// button has to wait.
		if(runningGuide() == GUIDE_MOVE_AND_ATTACK && runningStep() == 1)
			walkAhead({60, 0});
		else if(isPointing())
			tap(fingerPosition());
		else if(findVisibleNode("newEquip"))
			tap("newEquip");
		else if(isPowerSlashExplained())
			closePowerSlashExplanation();
		else if(const char *button = findResultButton())
			tap(button);
		else if(the<Game>().isTown())
			the<UIMgr>().closeAllDlg();
		tick(0.5);
	}
	// Moves the joystick until the next step begins.
	void walkAhead(Vec2 direction)
	{
		const Vec2 stick = fingerPosition();
		the<Input>().touchBegan(1, stick);
		the<Input>().touchMoved(1, stick + direction);
		EXPECT_TRUE(wait([] { return runningStep() == 2; }, 30));
		// Reached even if the wait above fails, since EXPECT doesn't return. Otherwise the
		// joystick would stay pressed.
		the<Input>().touchEnded(1, stick);
	}

	std::set<int> startedGuides; // the guides that have run

private:
	void waitForSomethingToDo()
	{
		// In a fight nothing may need a tap until the fight is over, hence the much longer limit.
		const double maxSeconds = the<Game>().isTown() ? 12 : 200;
		// This condition also acts: whenever `wait` evaluates it, it switches on the automatic
		// fight. That is needed because the hero or the next fight may appear only during the
		// wait.
		const auto fightAndLook = [this] {
			fightAutomatically();
			return isPointing() || findVisibleNode("newEquip") || findVisibleNode("btnNext") || findResultButton();
		};
		// The result is ignored on purpose. If nothing turns up in town, followFinger closes the
		// open screens, which may bring the next guide.
		wait(fightAndLook, maxSeconds);
		wait(isPointing, 1.5); // a guide goes before everything else
	}
	static void fightAutomatically()
	{
		const bool isInFight = !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted() &&
							   !the<BattleCourse>().isPendingNextDungeon() && !the<BattleOutcome>().isPassed();
		MainRole *hero = the<Game>().getMainRole();
		// The hero may not exist yet. The guide to moving and attacking is left out, because there
		// the player has to do the steps himself.
		if(isInFight && hero && runningGuide() != GUIDE_MOVE_AND_ATTACK)
			hero->brain->start();
	}

	// The power slash is a quick-time event.
	bool isPowerSlashExplained() { return !the<Game>().isTown() && findVisibleNode("btnNext"); }
	// It takes two taps, one on the button and a second later one on the screen itself.
	void closePowerSlashExplanation()
	{
		tap("btnNext");
		tick(1);
		tap(Vec2{400, 300});
	}
	// The button that closes the results of a fight, or null.
	const char *findResultButton()
	{
		if(the<Game>().isTown() || the<UIMgr>().getShowingDlgs().empty())
			return nullptr;
		// The order decides if several buttons are visible: with both "btnContinue" and "btnExit"
		// on the screen, the first is chosen.
		for(const char *button : {"btnContinue", "btnExit", "btnBack", "btnClose", "freeCard1"})
			if(findVisibleNode(button))
				return button;
		return nullptr;
	}
};

TEST_F(GuideFirstChapterTest, FingerLeadsThroughTheWholeChapter)
{
	constexpr int LAST_FIGHT = 43000115, GUIDE_AFTER_LAST_FIGHT = 117, MAX_ACTIONS_IN_ONE_STEP = 12;
	// A reference, so that the loop condition below sees the tasks change.
	const auto &tasks = the<TaskController>().getCurrentTasks();
	enterFirstFight();

	int actionsWithoutProgress = 0;
	auto lastInfo = guides().getCurGuideInfo();
	// Both conditions are needed: the guide after the last fight has started, and the task of that
	// fight is no longer in the list.
	while(!startedGuides.contains(GUIDE_AFTER_LAST_FIGHT) || tasks.contains(LAST_FIGHT)) {
		const auto info = guides().getCurGuideInfo();
		// Counts actions that change neither guide nor step. On arrival at a new step the count is
		// 0, so twelve actions (counts 0 to 11) are possible before the assertion stops the test
		// at 12.
		const bool isSameStep = info.guide == lastInfo.guide && info.step == lastInfo.step;
		actionsWithoutProgress = isSameStep ? actionsWithoutProgress + 1 : 0;
		ASSERT_LT(actionsWithoutProgress, MAX_ACTIONS_IN_ONE_STEP) << "guide " << info.guide << ", step " << info.step;
		lastInfo = info;
		followFinger();
	}

	// The set doesn't keep the order in which guides ran, so this checks only that they did.
	for(const int guide : {GUIDE_MOVE_AND_ATTACK,
						   GUIDE_GET_EQUIP,
						   GUIDE_EQUIP_STRENGTHEN,
						   GUIDE_DUNGEON_RESULT,
						   GUIDE_DUNGEON_DRAW,
						   GUIDE_SKILL,
						   GUIDE_ON_MOUNT,
						   GUIDE_ELITE_DUNGEON,
						   GUIDE_SACRED_WEAPON_1,
						   GUIDE_SACRED_WEAPON_3,
						   GUIDE_DRAW,
						   GUIDE_DRAW_GOLDEN,
						   GUIDE_EQUIP_UPGRADE,
						   GUIDE_LOAD_EQUIP,
						   GUIDE_GENERAL,
						   GUIDE_SACRED_WEAPON_6,
						   GUIDE_TAKE_LEVEL_REWARD,
						   GUIDE_EQUIP_UPGRADE_SUBGUIDE,
						   GUIDE_SKILL_ATTACK_2,
						   GUIDE_DO_TASK_43000101})
		EXPECT_TRUE(startedGuides.contains(guide)) << guide;
}

// The connection is cut at each new step. After reconnecting, the player must be able to continue.
TEST_F(GuideFirstChapterTest, PlayerCanContinueAfterADisconnectAtAnyStep)
{
	constexpr int GUIDE_TO_SECOND_FIGHT = 102, GUIDE_AFTER_SECOND_FIGHT = 103, SECOND_TALK = 201, MAX_ACTIONS = 160;
	std::set<std::pair<int, int>> interruptedSteps; // each with its guide
	const auto disconnectAtNewStep = [&] {
		wait(isPointing, 3);
		// The pair is inserted only while the finger points, and `second` is true only the first
		// time. When the same step returns after the reconnect, the line stays up and followFinger
		// can go on. Otherwise the test would be stuck at one step.
		const bool isNewStep = isPointing() && interruptedSteps.insert({runningGuide(), runningStep()}).second;
		if(!isNewStep)
			return;
		player().line->disconnect();
		tick(1);
		EXPECT_FALSE(isPointing());
		the<GameSocket>().connect();
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }));
	};

	arriveInTown();
	for(int action = 0; action < MAX_ACTIONS && !startedGuides.contains(GUIDE_DRAW); action++) {
		disconnectAtNewStep();
		// The assertion in the lambda leaves only the lambda, so the loop has to stop by itself.
		ASSERT_FALSE(HasFatalFailure());
		followFinger();
	}

	// Proves that the finger was really interrupted at many different steps, and that the run
	// wasn't just short.
	EXPECT_GT(interruptedSteps.size(), 25u);
	// The list mixes enumerators with plain int constants. The casts give it the single type that
	// a braced list in a range-based for needs.
	for(const int guide : {int(GUIDE_DO_TASK_43000101), int(GUIDE_SUBMIT_TASK_43000101), int(GUIDE_LOAD_EQUIP),
						   int(GUIDE_SKILL), int(GUIDE_DIALOGUE_TASK_43000102), GUIDE_TO_SECOND_FIGHT,
						   GUIDE_AFTER_SECOND_FIGHT, int(GUIDE_EQUIP_STRENGTHEN), SECOND_TALK, int(GUIDE_DRAW)})
		EXPECT_TRUE(startedGuides.contains(guide)) << guide;
}

TEST_F(GuideFirstChapterTest, EachStepIsReportedToTheServerOnce)
{
	constexpr int MAX_ACTIONS = 20;
	std::string reportedSteps;
	// Keeps the last character of each report of this guide, so "cp_guide_step_3" adds a 3. A step
	// reported twice would show up as a repeated digit, and a wrong order would show as well.
	server().answer<ReportCheckpointReached>([&](Player &, const ReportCheckpointReached &report) {
		if(report.barrier_id == GUIDE_DO_TASK_43000101)
			reportedSteps += report.check_point.back();
	});
	setLatency(0.1);
	arriveInTown();
	for(int action = 0; action < MAX_ACTIONS && the<Game>().isTown(); action++)
		followFinger();
	EXPECT_EQ(reportedSteps, "12346") << "step 5 is skipped, as the barrier is already selected";
}

// After the restart no message tells that the bag has been unlocked.
TEST_F(GuideFirstChapterTest, MissedEquipmentGuideStartsAfterARestart)
{
	constexpr int TROUSERS = 81400101;
	the<RoleController>().setOpenFunctions({FunctionIDS::Pack});
	putIntoBag(player(), TROUSERS, 1);
	tick(1);
	// Closes whatever guide the new trousers may have started. The one awaited below must
	// therefore come from the arrival in town.
	guides().close_cur_guide();
	arriveInTown();
	EXPECT_TRUE(wait([] { return runningGuide() == GUIDE_LOAD_EQUIP; }, 5));
}

// ---------------------------------------------------------------- the first fight

class GuideFirstFightTest : public GuideFirstChapterTest {
protected:
	// The base constructor has run by now, so the hero enters the fight with his raised
	// attributes.
	GuideFirstFightTest() { enterFirstFight(); }

	static MainRole &hero() { return *the<Game>().getMainRole(); }
	// Somebody counts as speaking while his sayNode has extra children.
	static int countSpeakers()
	{
		return std::ranges::count_if(the<Scene>().getObjs(),
									 [](Obj *obj) { return !obj->sayNode().getExtraChildren().empty(); });
	}
};

TEST_F(GuideFirstFightTest, MarkersShowWhereToWalk)
{
	tick(1);
	// Several markers with the same animation count once. The comparison also fails if there is an
	// animation that isn't expected.
	std::set<std::string> animations;
	for(const Obj *marker : the<Scene>().findObjsByType(ObjType::eSceneObj))
		animations.insert(marker->currentAnimation());
	EXPECT_EQ(animations, (std::set<std::string>{"down", "lv6"}));
}

TEST_F(GuideFirstFightTest, PlayerLearnsToWalkThenToAttack)
{
	// The drag points upwards too, so that the check of the height means something. With a purely
	// horizontal drag it would hold anyway.
	constexpr Vec2 RIGHT_AND_UP{60, 50};
	const float heroY = hero().position().y;
	EXPECT_EQ(countSpeakers(), 0) << "nobody explains the attack yet";
	walkAhead(RIGHT_AND_UP);
	EXPECT_EQ(hero().position().y, heroY) << "the hero only walks to the right";
	EXPECT_EQ(countSpeakers(), 1);

	tapWhereFingerPoints();
	ASSERT_TRUE(wait([] { return !runningGuide(); }));
	EXPECT_TRUE(the<Huds>().getJoystick()->visible());
	EXPECT_FALSE(hero().mIgnoreJs) << "the player controls the hero again";

	hero().brain->start();
	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_SKILL_ATTACK; }, 120)) << "the guide to skills follows";
	EXPECT_TRUE(wait([] { return !runningGuide(); }, 60));
}
