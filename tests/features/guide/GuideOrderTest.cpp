/*
 * Checks which guide may run when several compete: which one takes over, which waits, which is
 * dropped, and what brings a waiting or abandoned guide back. The tests request guides with
 * showGuide(), move them on with finishStep() or with taps where the finger points, and end them
 * early with close_cur_guide(). A guide that had to wait usually gets its turn through
 * arriveInTown(), so many tests first clear away the running guide or the open screens and then
 * arrive in town. Two derived fixtures prepare the player for guides that build on earlier ones.
 */
#include "features/guide/GuideTest.h"
#include "features/mail/MailUI.h"
#include "features/mount/MountRules.h"
#include "features/pack/PackRules.h"
#include "features/reward/RewardController.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "gameserver/Generals.h"
#include "gameserver/SacredWeapons.h"
#include "hud/OpenFunction.h"
#include "net/messages/pt_13.h"
#include "scene/Game.h"

// Which guide runs, and which has to wait.
class GuideOrderTest : public GrownGuideTest {};

// ---------------------------------------------------------------- urgent and other guides

TEST_F(GuideOrderTest, UrgentGuideReplacesAnotherOne)
{
	guides().showGuide(GUIDE_TOWER);
	ASSERT_EQ(runningGuide(), GUIDE_TOWER);
	guides().showGuide(GUIDE_SKILL);
	EXPECT_EQ(runningGuide(), GUIDE_SKILL);
}

TEST_F(GuideOrderTest, UrgentGuidesWaitForEachOtherAndTheLastOneStartsFirst)
{
	constexpr int LAST_STEP = 5;
	guides().showGuide(GUIDE_SKILL);
	for(const int refusedGuide : {GUIDE_DRAW, GUIDE_PVP, GUIDE_TOWER}) // the last one isn't urgent, so it is dropped
		guides().showGuide(refusedGuide);
	EXPECT_EQ(runningGuide(), GUIDE_SKILL);

	// Finishing the last step ends the skill guide. GUIDE_DRAW was refused before GUIDE_PVP, so
	// GUIDE_PVP is the later one and has to start first, without an arrival in town.
	guides().finishStep(GUIDE_SKILL, LAST_STEP);
	tick(0.1);
	EXPECT_EQ(runningGuide(), GUIDE_PVP);

	guides().close_cur_guide();
	arriveInTown();
	EXPECT_EQ(runningGuide(), GUIDE_DRAW);
}

TEST_F(GuideOrderTest, OnlyAStepOfTheRunningGuideIsFinished)
{
	guides().showGuide(GUIDE_SKILL);
	guides().finishStep(GUIDE_DRAW, 1);
	EXPECT_EQ(runningStep(), 1);
	// The step may be finished without finishing 1 to 3 before it: the guide goes straight to the
	// step after the given one.
	guides().finishStep(GUIDE_SKILL, 4);
	EXPECT_EQ(runningStep(), 5);
}

TEST_F(GuideOrderTest, GuideRunsUntilItIsFinishedOnceForEachRole)
{
	constexpr int LAST_STEP = 5;
	guides().showGuide(GUIDE_SKILL);
	// Closing a guide doesn't count as finishing it, so it may be shown again.
	guides().close_cur_guide();
	guides().showGuide(GUIDE_SKILL);
	EXPECT_EQ(runningGuide(), GUIDE_SKILL) << "an unfinished guide starts again";

	guides().finishStep(GUIDE_SKILL, LAST_STEP);
	tick(0.1);
	// Another guide may have started during the tick. It is closed so that the 0 below, which
	// means that no guide runs, comes from the refused call.
	guides().close_cur_guide();
	guides().showGuide(GUIDE_SKILL);
	EXPECT_EQ(runningGuide(), 0) << "a finished guide doesn't start again";

	constexpr ObjId OTHER_ROLE{77};
	the<RoleController>().setRoleID(OTHER_ROLE);
	guides().showGuide(GUIDE_SKILL);
	EXPECT_EQ(runningGuide(), GUIDE_SKILL) << "another role gets the guide, too";
}

// Otherwise the guide's screen would show for a moment, until the fight begins.
TEST_F(GuideOrderTest, WaitingGuideDoesNotStartWhileAFightIsLoading)
{
	guides().showGuide(GUIDE_ELITE_DUNGEON);
	guides().showGuide(GUIDE_EQUIP_UPGRADE_SUBGUIDE); // has to wait
	arriveInTown();
	for(const int step : {1, 2}) {
		ASSERT_TRUE(waitForStep(step)) << step;
		tapWhereFingerPoints();
	}

	ASSERT_TRUE(waitForStep(3));
	// The slow reply leaves a gap between the tap and the fight, in which the waiting guide could
	// wrongly open its screen.
	setLatency(1);
	tapWhereFingerPoints(); // enters the fight
	// Ends with whichever comes first, the waiting guide's screen or the fight. The next check
	// tells which it was.
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("EquipUI") || !the<Game>().isTown(); }));
	EXPECT_FALSE(the<Game>().isTown());
}

// ---------------------------------------------------------------- the player does something else

// The player taps another icon before the finger appears.
TEST_F(GuideOrderTest, GuideStartsAgainLaterIfThePlayerOpensAnotherScreen)
{
	constexpr const char *MAIL_ICON = "xinfeng";
	constexpr int FROM_FUNCTION_GRID = GUIDE_ARENA, FROM_MENU = GUIDE_CAMP;
	for(const int guide : {FROM_FUNCTION_GRID, FROM_MENU}) {
		guides().showGuide(guide);
		tap(MAIL_ICON);
		// The open mail screen makes the guide give up without being finished, so the arrival in
		// town below can start it again.
		ASSERT_TRUE(wait([=] { return runningGuide() != guide; }, 15)) << guide;

		the<UIMgr>().closeAllDlg();
		arriveInTown();
		EXPECT_EQ(runningGuide(), guide);
		guides().close_cur_guide();
		tick(1);
	}
}

TEST_F(GuideOrderTest, GuideContinuesIfTheIconIsTappedBeforeTheFingerAppears)
{
	constexpr const char *SKILL_ICON = "jineng";
	guides().showGuide(GUIDE_SKILL);
	tick(0.4); // the menu with the icons is still unfolding
	ASSERT_FALSE(isPointing());
	tap(SKILL_ICON);
	EXPECT_TRUE(waitForStep(3, 4));
}

// ---------------------------------------------------------------- guides that depend on something else

// Otherwise the later guide would lead to an empty list of generals, or to a bell that isn't activated.
class GuideDependencyTest : public GuideOrderTest {
protected:
	// Restarts the game when the earlier guide has got this far. Then the later one begins.
	void expectEarlierGuideFirst(int earlierGuide, int tapsBeforeRestart, int laterGuide)
	{
		// The callers use this method several times in one test, so the progress of the previous
		// round has to be wiped out first.
		forgetFinishedGuides();
		player().data<Generals>() = {};
		player().data<SacredWeapons>() = {};
		putIntoBag(player(), GENERALS_SPIRIT, 10);
		receiveGoods(BELL_SOUL, 10);

		followGuide(earlierGuide, tapsBeforeRestart);
		ASSERT_EQ(runningGuide(), earlierGuide);
		restartGame();
		ASSERT_NE(runningGuide(), earlierGuide);

		// The later guide is requested, but the earlier one has to run in its place as long as it
		// is unfinished.
		followGuide(laterGuide, 3);
		ASSERT_EQ(runningGuide(), earlierGuide);

		followGuide(earlierGuide, 12);
		the<UIMgr>().closeAllDlg();
		tick(1);
		// The later guide may already have started when the screens closed. If not, the arrival in
		// town has to start it.
		if(runningGuide() != laterGuide)
			arriveInTown();
		EXPECT_EQ(runningGuide(), laterGuide);
		guides().close_cur_guide();
	}
};

TEST_F(GuideDependencyTest, PlayerGetsAGeneralBeforeTheExpedition)
{
	for(int taps = 1; taps <= 5; taps++) {
		SCOPED_TRACE(taps);
		expectEarlierGuideFirst(GUIDE_GENERAL, taps, GUIDE_EXPEDITION);
		EXPECT_EQ(player().data<Generals>().owned[1].fight, 1);
	}
}

TEST_F(GuideDependencyTest, PlayerActivatesTheBellBeforeItsMaterials)
{
	// Three taps are enough to activate the bell, so the bell is still missing only after one or
	// two.
	for(int taps = 1; taps <= 2; taps++) {
		SCOPED_TRACE(taps);
		expectEarlierGuideFirst(GUIDE_SACRED_WEAPON_1, taps, GUIDE_SACRED_WEAPON_6);
		EXPECT_TRUE(the<SacredWeaponController>().get_sacred_weapon_info(BELL));
	}
}

TEST_F(GuideOrderTest, GuidesSkipWhatThePlayerHasAlreadyDone)
{
	receiveGoods(GENERALS_SPIRIT, 10);
	const auto followBothGuides = [this] {
		followGuide(GUIDE_GENERAL, 12);
		EXPECT_EQ(player().data<Generals>().owned.begin()->second.fight, 1);
		guides().close_cur_guide();
		followGuide(GUIDE_SKILL, 4);
		EXPECT_NE(runningGuide(), GUIDE_SKILL);
		guides().close_cur_guide();
	};
	followBothGuides();
	// Without this the finished guides would refuse to start, and the second round would check
	// nothing. The general and the skill remain, so the guides have to skip those steps.
	forgetFinishedGuides();
	followBothGuides();
}

// This trial is open on Tuesdays, Fridays and Sundays.
TEST_F(GuideOrderTest, GuideToATrialWaitsForTheDayItOpens)
{
	constexpr int NOON = 12;
	advanceToTuesdayEvening();
	the<WallClock>().advance(the<Days>().realSecondsUntil(NOON)); // on Wednesday
	the<Event>().Trigger(SHOW_OPEN_FUNCTION_GUIDE, int(FunctionIDS::TrialBarrier_QILIN));
	tick(1);
	arriveInTown();
	tick(1);
	EXPECT_NE(runningGuide(), GUIDE_TRIAL_DUNGEON_QILIN);

	// The event isn't triggered again after the restart, so the guide must have been remembered
	// since Wednesday.
	restartGame();
	advanceToTuesdayEvening();
	arriveInTown();
	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_TRIAL_DUNGEON_QILIN; }));
	followGuide(GUIDE_TRIAL_DUNGEON_QILIN, 4);
	EXPECT_TRUE(wait([] { return the<Game>().getSceneType() == SceneType::stTrialDungeon; }));
}

TEST_F(GuideOrderTest, FeedingGuideWaitsUntilThePlayerHasFodder)
{
	guides().showGuide(GUIDE_ON_MOUNT);
	for(const int step : {6, 7})
		guides().finishStep(GUIDE_ON_MOUNT, step);
	guides().close_cur_guide();
	ASSERT_EQ(countInBag(MOUNT_FODDER), 0);
	arriveInTown();
	EXPECT_NE(runningGuide(), GUIDE_ON_MOUNT_SUBGUIDE);

	// Whatever guide started instead is closed, so that it can't keep the feeding guide waiting.
	guides().close_cur_guide();
	putIntoBag(player(), MOUNT_FODDER, 1);
	tick();
	arriveInTown();
	EXPECT_EQ(runningGuide(), GUIDE_ON_MOUNT_SUBGUIDE);
}

// ---------------------------------------------------------------- the rewards for levels

// This guide follows the guides to the dungeon for experience and to the generals.
class GuideLevelRewardTest : public GuideOrderTest {
protected:
	void finishEarlierGuides()
	{
		// For the shorter guide this number lies beyond the end, which has to finish it as well.
		constexpr int LAST_STEP = 12; // of the longer guide
		for(const int guide : {GUIDE_EXP_DUNGEON, GUIDE_GENERAL}) {
			guides().showGuide(guide);
			guides().finishStep(guide, LAST_STEP);
		}
	}
};

// The guide to the generals lets the player do something else.
TEST_F(GuideLevelRewardTest, GuideFollowsAnAbandonedGuide)
{
	guides().showGuide(GUIDE_EXP_DUNGEON);
	guides().finishStep(GUIDE_EXP_DUNGEON, 3);
	guides().showGuide(GUIDE_GENERAL);
	ASSERT_TRUE(wait(isPointing));
	// The mail screen makes the guide to the generals give up. The reward guide must follow
	// although its predecessor was left unfinished.
	MailUI::showDlg();
	ASSERT_TRUE(wait([] { return runningGuide() != GUIDE_GENERAL; }));
	the<UIMgr>().closeAllDlg();
	arriveInTown();
	EXPECT_EQ(runningGuide(), GUIDE_TAKE_LEVEL_REWARD);
}

// The rewards of higher levels are on another page.
TEST_F(GuideLevelRewardTest, FingerPointsAtTheFirstOfManyRewards)
{
	finishEarlierGuides();
	tick(1);
	followGuide(GUIDE_TAKE_LEVEL_REWARD, 3);
	EXPECT_EQ(server().countReceived<ClaimLevelGift>(), 1);
}

TEST_F(GuideLevelRewardTest, GuideRunsOnceIfTheRewardIsAlreadyTaken)
{
	constexpr int LEVEL = 10;
	finishEarlierGuides();
	the<RewardController>().takeLevelGift(LEVEL);
	ASSERT_TRUE(wait([this] { return findVisibleNode("newEquip"); })) << "the reward contains equipment";
	tap("newEquip");

	ASSERT_TRUE(wait([] { return runningGuide() == GUIDE_TAKE_LEVEL_REWARD; }));
	tapWhereFingerPoints();
	ASSERT_TRUE(waitForStep(2));
	tapWhereFingerPoints();
	// There is nothing left to claim, so the guide must end with this tap instead of waiting for a
	// reward.
	EXPECT_TRUE(wait([] { return runningGuide() != GUIDE_TAKE_LEVEL_REWARD; }, 1));

	the<UIMgr>().closeAllDlg();
	arriveInTown();
	tick(1);
	EXPECT_NE(runningGuide(), GUIDE_TAKE_LEVEL_REWARD);
}
