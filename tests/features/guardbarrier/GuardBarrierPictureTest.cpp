/*
 * Plays the mode in which the hero guards a lamp against waves of monsters, and saves pictures on
 * the way. A usual test opens the entry screen, starts a run, waits for the result screen and
 * returns to the entry; the helpers of the fixture cover these steps and have to be called in this
 * order. Other tests stay on the entry screen and check its locks, cooldown and prices against
 * progress written into the server's data. The last one shows the screens in windows of different
 * shapes.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "WindowPictureTest.h"
#include "battle/BattleEvent.h"
#include "config/tables/GuardBarrierCfg.h"
#include "features/GrownTest.h"
#include "features/dungeon/DungeonController.h"
#include "features/guardbarrier/GuardBarrierController.h"
#include "features/guardbarrier/GuardBarrierEntry.h"
#include "features/guardbarrier/GuardBarrierResult.h"
#include "gameserver/Guard.h"
#include "gameserver/Modes.h"
#include "gameserver/Strength.h"
#include "net/messages/pt_13.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Ward.h"
#include "scene/brains/Brain.h"
#include "ui/Screens.h"

namespace {
constexpr int LAMP = 42000718;

const Shown result([] { GuardBarrierResult::showDlg(); });

class GuardBarrierPictureTest : public Grown<GamePictureTest> {
protected:
	// Raises life, attack and hit far enough for the hero to hold out through all ten waves, which
	// the test of the rewards needs.
	void makeStrong()
	{
		setAttributesFrom(
			player(), "test",
			{{BattleAttribute::hp, 90000}, {BattleAttribute::total_attack, 9000}, {BattleAttribute::hit, 9000}});
		tick(0.1);
	}

	void openEntry()
	{
		GuardBarrierEntry::showDlg();
		// A failed assertion here leaves only this helper, not the test that called it.
		ASSERT_TRUE(wait([] { return GuardBarrierEntry::getBuiltInstance(); }));
		tick(1);
	}

	void startRun()
	{
		tap("btnEnter");
		ASSERT_TRUE(wait([] {
			// The type of the scene alone isn't enough: tests use the hero and the lamp right
			// afterwards, so entering must be complete too.
			return the<Game>().getSceneType() == SceneType::stGuardDungeon && the<SceneEntry>().isEnterSceneCompleted();
		}));
	}

	// Expects the result screen to be open, since the close button that is tapped belongs to it.
	void returnToEntry()
	{
		tick(1);
		tap("btnClose");
		ASSERT_TRUE(wait([] { return GuardBarrierEntry::getBuiltInstance(); }));
		tick(1);
	}

	// There is no check for a missing hero, so this is for use after startRun.
	static MainRole &hero() { return *the<Game>().getMainRole(); }
};
}

TEST_F(GuardBarrierPictureTest, GuardingTheLampIsRewardedAfterEachWave)
{
	advanceToTuesdayEvening();
	makeStrong();
	the<Screens>().show("MainUIEntry");
	tick(0.6);
	openEntry();
	savePicture("guard");
	EXPECT_EQ(readLabel("ttfTimes"), "1/1");

	const int coinsBefore = player().role.ga.coin;
	startRun();
	hero().brain->start();
	// Stops in the middle of the run, after the second wave, so that the coins are compared before
	// the result screen could have brought any.
	ASSERT_TRUE(wait([this] { return player().data<LampGuardProgress>().lastBeatenWave == 2; }, 120));
	tick(1);
	savePicture("guard_fight");
	EXPECT_GT(player().role.ga.coin, coinsBefore) << "each wave is rewarded at once";
	EXPECT_TRUE(the<DungeonController>().getDungeonCollections().empty()) << "the hero collects no items in this mode";

	ASSERT_TRUE(wait([] { return GuardBarrierResult::getBuiltInstance(); }, 600));
	tick(2);
	savePicture("guard_result");
	EXPECT_EQ(readLabel("ttfTitle"), "灯还亮着");
	// The run was made in level 11. All ten waves are recorded as its best, and each was reported
	// to the server once.
	EXPECT_EQ(player().data<LampGuardProgress>().levels[11].bestWave, 10);
	EXPECT_EQ(server().countReceived<ReportGuardedLampWave>(), 10);

	returnToEntry();
	EXPECT_EQ(readLabel("ttfTimes"), "0/1");
	EXPECT_EQ(GuardBarrierEntry::getBuiltInstance()->getSelectedLevel(), 20) << "the next level is open and selected";
	savePicture("guard_passed");
}

TEST_F(GuardBarrierPictureTest, RunEndsWhenTheLampGoesOut)
{
	openEntry();
	startRun();
	tick(0.5);
	savePicture("guard_begins");
	// The hero can't be defeated and isn't told to fight, so only the loss of the lamp can end
	// this run.
	hero().invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	AssistNPC *lamp = findProtectedAlly(LAMP);
	ASSERT_TRUE(lamp);

	const double fullLife = lamp->attr.hp;
	ASSERT_TRUE(wait([=] { return lamp->attr.hp < fullLife; }, 60)) << "the monsters attack the lamp";
	savePicture("guard_blown_at");
	// One point of life is left, so that a blow from the monsters puts the lamp out and not the
	// test itself.
	lamp->setHp(1);
	ASSERT_TRUE(wait([] { return GuardBarrierResult::getBuiltInstance(); }, 60));
	tick(1);
	savePicture("guard_lamp_out");
	EXPECT_EQ(readLabel("ttfTitle"), "灯灭了");

	returnToEntry();
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 1);
}

TEST_F(GuardBarrierPictureTest, NoResultShowsWhileThePlayerIsLeaving)
{
	server().ignoreMessage<LeaveDungeon>(); // The server doesn't answer, so the return to the town takes long.
	openEntry();
	startRun();
	the<BattleOutcome>().returnToTown();
	AssistNPC *lamp = findProtectedAlly(LAMP);
	ASSERT_TRUE(lamp);
	lamp->setHp(0);
	// The blow is reported by hand, as no monster struck it. The return to the town has already
	// begun, so the lost lamp must not open a result screen within the next three seconds.
	the<Event>().Trigger(OBJ_BE_ATTACKED, hero(), *lamp, 1.0);
	EXPECT_FALSE(wait([] { return GuardBarrierResult::getBuiltInstance(); }, 3));
}

TEST_F(GuardBarrierPictureTest, RunEndsWhenTheHeroIsDefeated)
{
	openEntry();
	startRun();
	hero().forceDeath();
	ASSERT_TRUE(wait([] { return GuardBarrierResult::getBuiltInstance(); }, 30));
	tick(1);
	EXPECT_EQ(readLabel("ttfTitle"), "灯灭了") << "the run is lost";
	returnToEntry();
}

TEST_F(GuardBarrierPictureTest, CooldownRunsOutOrIsSkippedForGold)
{
	player().role.ga.vip = 3;
	// Ten waves count as a victory in level 11 and open level 20. The four waves in level 20 are
	// enough for a sweep, but not for opening the level after it.
	player().data<LampGuardProgress>().levels = {{11, {.bestWave = 10}}, {20, {.bestWave = 4}}};
	openEntry();
	EXPECT_EQ(GuardBarrierEntry::getBuiltInstance()->getSelectedLevel(), 20);
	EXPECT_FALSE(findVisibleNode("sprTaken"));
	EXPECT_FALSE(findVisibleNode("nodeCD"));

	const int coinsBefore = player().role.ga.coin;
	tap("btnSweep");
	tick(0.5);
	EXPECT_GT(player().role.ga.coin, coinsBefore);
	EXPECT_EQ(readLabel("ttfTimes"), "0/1");
	EXPECT_EQ(readLabel("ttfCD"), "10:00");

	tick(60);
	EXPECT_EQ(readLabel("ttfCD"), "09:00");

	const int goldBefore = player().role.ga.gold;
	tap("btnBuy");
	EXPECT_EQ(alertText(), "花费20元宝增加一次挑战次数，是否购买？");

	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_EQ(readLabel("ttfTimes"), "1/2");

	// Nine minutes are left at one gold each. With the 20 for the extra entry this makes the 29
	// gold checked below.
	tap("btnClean");
	EXPECT_EQ(alertText(), "还要歇9分钟，一分钟一元宝。不歇？");

	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_FALSE(findVisibleNode("nodeCD"));
	EXPECT_EQ(player().role.ga.gold, goldBefore - 20 - 9);

	savePicture("guard_swept");
	tap("btnBuy");
	EXPECT_EQ(alertText(), "花费40元宝增加一次挑战次数，是否购买？") << "each further entry costs more";
}

TEST_F(GuardBarrierPictureTest, LevelRequiresAHeroLevelAndThePreviousVictory)
{
	player().role.ga.lv = 15;
	player().push(HeroAttributesChanged{{{36, 15}}});
	openEntry();
	auto &levels = findList("nodeList");
	const auto readLock = [&](int index) { return levels.get_item(index)->layout().node<Label>("ttfLock").text(); };
	EXPECT_EQ(readLock(1), "");
	// While the hero's level is too low, the lock names that level, even though the previous
	// victory is missing as well.
	EXPECT_EQ(readLock(2), "20级开启");
	EXPECT_EQ(readLock(3), "28级开启");

	// Level 30 is enough for every row read here, so the lock now names the other condition: level
	// 11 hasn't been won yet.
	player().push(HeroAttributesChanged{{{36, 30}}});
	the<GuardBarrierController>().query_info();
	tick(0.5);
	EXPECT_EQ(readLock(2), "守住上一关后开启");

	player().push(GuardedLampLevels{});
	tick(0.5);
	EXPECT_EQ(GuardBarrierEntry::getBuiltInstance()->getSelectedLevel(), 0)
		<< "nothing is selected if the server lists no levels";
}

// A hero who has just reached the level that a barrier requires survives at least half of its waves.
TEST_F(GuardBarrierPictureTest, HeroOfTheRequiredLevelSurvivesHalfTheWaves)
{
	// The barriers have to come in ascending order, because each pass opens the next one at its
	// end.
	for(auto &[level, row] : the<GuardBarrierCfg>().all()) {
		player().role.ga.lv = level;
		player().push(HeroAttributesChanged{{{36, level}}});
		setAttributesFrom(player(), "test", {});
		// The previous pass used up the day's only entry, so it is given back.
		player().dailyData<ModeTimes>().remaining[FunctionIDS::GuardBarrier] = 1;
		openEntry();
		ASSERT_EQ(GuardBarrierEntry::getBuiltInstance()->getSelectedLevel(), level);

		startRun();
		hero().brain->start();
		ASSERT_TRUE(wait([] { return GuardBarrierResult::getBuiltInstance(); }, 900));
		// The division rounds down: of 15 waves, 7 would be enough.
		EXPECT_GE(player().data<LampGuardProgress>().lastBeatenWave,
				  the<GuardBarrierController>().get_barrier_item(level)->max_wave / 2);

		returnToEntry();
		GuardBarrierEntry::closeDlg();
		tick(1);
		player().data<LampGuardProgress>().levels[level].bestWave = 15; // so that the next level opens
	}
}

namespace {
class GuardWindowPictureTest : public WindowPictureTest {
protected:
	GuardWindowPictureTest() { enterGame(); }
};
}

TEST_P(GuardWindowPictureTest, ScreensFitTheWindow)
{
	// The constructor has already entered the game, so the first player online is the one whose
	// screens are shown.
	auto &progress = server().onlinePlayers()[0]->data<LampGuardProgress>();
	// Set before the entry opens, so that the picture includes a best wave and a cooldown of five
	// minutes.
	progress.levels[11] = {.bestWave = 4, .cooldownEnd = the<WallClock>().now() + 300};
	GuardBarrierEntry::showDlg();
	tick(2);
	savePictureWithWidth("guard");
	// The result screen is opened without a run, since only its layout matters here.
	GuardBarrierResult::showDlg();
	tick(3);
	savePictureWithWidth("guard_result");
}

// The test runs once for each size: an almost square window and one more than twice as wide as
// high.
INSTANTIATE_TEST_SUITE_P(Windows, GuardWindowPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
