/*
 * Plays the tower through its screens and against the test server: fights, defeat by time, the top
 * floor, resets and sweeps. The fixture makes the player strong; a test then usually writes a
 * TowerClimb into the player's data on the server before it opens the screen, because the screen
 * shows what the server reports. startFight leads from that screen into the scene. The checks
 * compare labels with the server's record and count the messages that the server has received.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "config/tables/TowerCfg.h"
#include "features/GrownTest.h"
#include "features/dungeon/DungeonController.h"
#include "features/tower/TowerController.h"
#include "features/tower/TowerRankRewardUI.h"
#include "features/tower/TowerRewardUI.h"
#include "features/tower/TowerSweepUI.h"
#include "features/tower/TowerUI.h"
#include "gameserver/Strength.h"
#include "gameserver/Tower.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/brains/Brain.h"
#include "ui/Screens.h"

namespace {
const Shown rankRewards([] { TowerRankRewardUI::showDlg(); });

class TowerPictureTest : public Grown<GamePictureTest> {
protected:
	TowerPictureTest()
	{
		setAttributesFrom(
			player(), "test",
			{{BattleAttribute::hp, 90000}, {BattleAttribute::total_attack, 9000}, {BattleAttribute::hit, 9000}});
		tick(0.1);
	}
	// Waits because the instance is null until the screen is built. The test's own climb has to be
	// set before this call.
	void openTower()
	{
		TowerUI::showDlg();
		ASSERT_TRUE(wait([] { return TowerUI::getBuiltInstance(); }));
		tick(1);
	}
	void startFight()
	{
		// An earlier fight has left its requests in the count, so only an increase proves that
		// this tap sent one.
		const int requestsBefore = server().countReceived<EnterTowerFloor>();
		tap("btnChallenge");
		ASSERT_TRUE(
			wait([=, this] { return server().countReceived<EnterTowerFloor>() > requestsBefore && isFighting(); }));
	}
	// The type of the scene alone isn't enough: the hero can be used only once the entry is
	// completed.
	static bool isFighting()
	{
		return the<Game>().getSceneType() == SceneType::stTower && the<SceneEntry>().isEnterSceneCompleted();
	}
	// Dereferences the main role without a check, so call it only during a fight.
	static MainRole &hero() { return *the<Game>().getMainRole(); }
	// The floor as the client knows it; the server keeps its own in TowerClimb.
	static int currentFloor() { return the<TowerController>().getTowerInfo().cur_barrier; }
};
}

TEST_F(TowerPictureTest, FightGoesOnToTheNextFloorUntilThePlayerLeaves)
{
	// Instead of calling openTower, this test taps the tower's entry on the main screen, so that
	// this way in is covered too.
	the<Screens>().show("MainUIEntry");
	tick(0.6);
	tap(*findList("nodeList_2").get_item(2)->children()[0]->children()[0]);
	ASSERT_TRUE(wait([] { return TowerUI::getBuiltInstance(); }));
	tick(1);
	savePicture("tower");
	EXPECT_EQ(readLabel("ttfFloor1"), "第1层");

	startFight();
	hero().brain->start();
	ASSERT_TRUE(wait([] { return currentFloor() == 2; }, 120));
	EXPECT_TRUE(the<DungeonController>().getDungeonCollections().empty())
		<< "monsters drop nothing, as the server wouldn't credit it";

	savePicture("tower_taken");
	// When the floor is won, the old scene is still there and isFighting still holds. So the test
	// first waits for it to end, then for the next floor to be ready.
	ASSERT_TRUE(wait([] { return !isFighting(); }) && wait([] { return isFighting(); }));
	tick(0.5);
	EXPECT_TRUE(hero().isAIActive()) << "the hero still fights automatically on the next floor";
	EXPECT_TRUE(findVisibleNode("sprAutofight"));

	savePicture("tower_fight");
	tap("btnExit");
	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return TowerUI::getBuiltInstance(); }));
	tick(1);
	EXPECT_EQ(readLabel("ttfCurFloor"), "第2层");

	startFight();
	// Automatic fighting lasts from floor to floor, but a fight started anew from the tower's
	// screen begins without it.
	EXPECT_FALSE(hero().isAIActive());
}

TEST_F(TowerPictureTest, PlayerKeepsTheFloorAfterRunningOutOfTime)
{
	// The floor is the one to fight next, the highest the last one won.
	player().data<TowerClimb>() = {.floor = 4, .highest = 3};
	openTower();
	startFight();
	// The hero must survive without fighting, so that the time limit and not his death ends the
	// fight.
	hero().invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	// The floor's own time limit decides how long to wait, plus a second for the screen to open.
	// The result is checked by the assertion below.
	wait([] { return the<Screens>().findScreen("DungeonFailUI"); }, 1 + the<TowerCfg>().get(4)->time_limit);
	ASSERT_TRUE(the<Screens>().findScreen("DungeonFailUI"));

	tick(1);
	tap("btnContinue");
	ASSERT_TRUE(wait([] { return TowerUI::getBuiltInstance(); }));
	EXPECT_EQ(readLabel("ttfCurFloor"), "第4层");
	EXPECT_EQ(server().countReceived<ReportTowerFloorWon>(), 0);
}

TEST_F(TowerPictureTest, TopFloorLeadsBackToTown)
{
	const int topFloor = the<TowerCfg>().getTowerFloors();
	player().data<TowerClimb>() = {.floor = topFloor, .highest = topFloor - 1};
	openTower();
	startFight();
	// The condition also acts: each poll kills the monsters present at that moment, so those that
	// appear later die as well, until the tower's screen is back.
	ASSERT_TRUE(wait(
		[] {
			for(Monster *monster : the<Scene>().getAreaMonsters(true))
				monster->forceDeath();
			return TowerUI::getBuiltInstance();
		},
		60));
	EXPECT_EQ(player().data<TowerClimb>().highest, topFloor);
	// The client announces the same victory twice, so a single floor gives a count of 2.
	EXPECT_EQ(server().countReceived<ReportTowerFloorWon>(), 2);
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 1);

	tick(1);
	savePicture("tower_top");
	tap("btnChallenge");
	// Still the one request from startFight: after the top floor the button starts no further
	// fight.
	EXPECT_EQ(server().countReceived<EnterTowerFloor>(), 1);
}

TEST_F(TowerPictureTest, ClearedFloorsCanBeSweptAfterAReset)
{
	// All the floors won lie below the current one, so there is nothing to sweep until a reset
	// leads back to floor 1.
	player().data<TowerClimb>() = {.floor = 13, .highest = 12};
	openTower();
	EXPECT_FALSE(isDialogButtonEnabled("btnSweep"));
	EXPECT_FALSE(isDialogButtonEnabled("btnGetReward"));

	tap("btnReset");
	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_EQ(readLabel("ttfCurFloor"), "第1层");
	EXPECT_FALSE(findVisibleNode("nodeLeftReset")) << "a badge without resets";

	tap("btnSweep");
	tick(0.5);
	// The sweep clears floors 1 to 12 and stops at the first one that was never won.
	EXPECT_EQ(readLabel("ttfCurFloor"), "第13层");

	savePicture("tower_swept");
	// Noted after the sweep, so that the increase below can come only from claiming the rewards.
	const int coinsBefore = player().role.ga.coin;
	tap("btnGetReward");
	ASSERT_TRUE(wait([] { return TowerRewardUI::getBuiltInstance(); }));
	tick(1);
	savePicture("tower_basket");

	tap("btnConfirm");
	tick(1);
	EXPECT_GT(player().role.ga.coin, coinsBefore);
	EXPECT_FALSE(isDialogButtonEnabled("btnGetReward"));

	TowerRankRewardUI::showDlg();
	tick(1);
	savePicture("tower_ranks");
}

TEST_F(TowerPictureTest, VictoriesBringAFloorsSpecialRewardButSweepsDoNot)
{
	constexpr int SPECIAL_FLOOR = 5; // its special reward contains gold
	// A reference to the server's own record, so assignments to it take effect there at once.
	auto &climb = player().data<TowerClimb>();
	climb = {.floor = SPECIAL_FLOOR, .highest = SPECIAL_FLOOR - 1};
	// Returns the gold that one reported victory brings. The message names no floor, so the server
	// goes by its record; the floor and the fight are therefore set again before each report.
	const auto goldFromVictory = [&] {
		const int goldBefore = player().role.ga.gold;
		climb.floor = SPECIAL_FLOOR;
		climb.inFight = true;
		the<GameSocket>().send(ReportTowerFloorWon{});
		tick(0.2);
		return player().role.ga.gold - goldBefore;
	};
	EXPECT_GT(goldFromVictory(), 0);
	EXPECT_GT(goldFromVictory(), 0) << "the client announces it again";

	const int goldBefore = player().role.ga.gold;
	// The victories above have already passed this floor, so the sweep includes it.
	climb.floor = SPECIAL_FLOOR;
	the<GameSocket>().send(SweepTowerAtOnce{});
	the<GameSocket>().send(ClaimTowerSweepRewards{});
	tick(0.2);
	EXPECT_EQ(player().role.ga.gold, goldBefore);
}

// The server may report a sweep that takes some time for each floor.
TEST_F(TowerPictureTest, ASweepGoesFromFloorToFloor)
{
	// Replaces the server's reply with a sweep on floor 3 that has 5 seconds left. It must be in
	// place before the screen asks for the state.
	server().answer<RequestTowerState>([](Player &, const RequestTowerState &) {
		return TowerState{.cur_barrier = 3, .max_barrier = 9, .sweep_status = 1, .sweep_remain_time = 5};
	});
	openTower();
	EXPECT_FALSE(isDialogButtonEnabled("btnChallenge"));
	EXPECT_FALSE(isDialogButtonEnabled("btnReset"));
	// openTower lets one of the 5 seconds pass.
	EXPECT_EQ(readLabel("ttfLeftTime"), "4秒");

	tick(5.5);
	// The client moves on by itself, as the prepared reply still names floor 3. Floor 4 takes 30
	// seconds, of which roughly 1.5 have passed, shown as 29 left.
	EXPECT_EQ(readLabel("ttfCurFloor"), "第4层");
	EXPECT_EQ(readLabel("ttfLeftTime"), "29秒");
	EXPECT_TRUE(isDialogButtonEnabled("btnGetReward"));

	player().push(TowerSweepEnded{1, 4});
	tick(0.1);
	EXPECT_TRUE(isDialogButtonEnabled("btnChallenge"));
	EXPECT_EQ(readLabel("ttfLeftTime"), "可扫荡曾经通过的楼层");
}

TEST_F(TowerPictureTest, TowerCannotBeResetDuringASweep)
{
	player().data<TowerClimb>() = {.floor = 6, .highest = 8, .floorSweepEnds = the<WallClock>().now() + 30};
	// Calls the controller directly, because the button is disabled during a sweep.
	the<TowerController>().resetTowerBarrier();
	tick(0.5);
	EXPECT_EQ(player().data<TowerClimb>().floor, 6);
}

// No button opens this screen yet. A sweep that starts here also shows on the screen of the tower.
TEST_F(TowerPictureTest, TimedSweepClearsFloorByFloor)
{
	player().data<TowerClimb>() = {.floor = 6, .highest = 8};
	openTower();
	TowerSweepUI::showDlg();
	tick(1);
	// Floors 6, 7 and 8 remain, at 30 seconds each: 90 seconds.
	EXPECT_EQ(readLabel("ttfNeedTime"), "00:01:30");

	tap("btnStartSweep");
	// Enough for one floor of 30 seconds, with the next one just begun.
	tick(33);
	EXPECT_EQ(readLabel("ttfCurFloor"), "7");

	savePicture("tower_broom");
	tap("btnCancelSweep");
	tick(0.5);
	EXPECT_TRUE(findVisibleNode("btnStartSweep"));
	// Cancelling keeps what is finished: the player stays on floor 7, and the rewards of floor 6
	// can still be claimed.
	EXPECT_EQ(player().data<TowerClimb>().floor, 7);
	EXPECT_FALSE(player().data<TowerClimb>().sweepRewards.empty());

	openTower();
	EXPECT_TRUE(isDialogButtonEnabled("btnGetReward"));
}
