/*
 * Plays trials against the test server and checks what counts as won, lost or abandoned, what that
 * costs and what is reported to the server. The tests of fights start a trial, steer its outcome
 * by making actors invulnerable, weakening the cart or ending the last area, and then wait for the
 * screen of victory or failure. One test sends a hero to fight by its own brain instead. The last
 * three look at the rewards, the icon and the alerts without a fight.
 */
#include "AlertHand.h"
#include "config/tables/TrialBarrierCfg.h"
#include "features/dungeon/DungeonController.h"
#include "features/login/LoginEvents.h"
#include "features/trial/TrialPlayer.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "gameserver/Trials.h"
#include "net/messages/pt_13.h"
#include "scene/Scene.h"
#include "scene/SceneFeature.h"
#include "scene/actors/Monster.h"
#include "scene/brains/Brain.h"
#include "ui/Functions.h"
#include "ui/LackOfRes.h"

namespace {
class TrialTest : public TrialPlayer<GameTest> {
protected:
	static constexpr int LEVEL_FOR_HARDEST_TRIALS = 28;

	TrialTest() : TrialPlayer(LEVEL_FOR_HARDEST_TRIALS) {}

	void leaveResult()
	{
		tick(1);
		tap("btnContinue");
		waitForTrials();
	}

	void startCartTrial()
	{
		advanceDays(1); // to Friday, when this trial is open
		startTrial(CART, EASY);
		// cart() takes the first of these objects, so no test may go on before the cart has
		// appeared.
		ASSERT_TRUE(wait([] { return !the<Scene>().findObjsByType(ObjType::eAssistNPC).empty(); }));
	}
	static Obj &cart() { return *the<Scene>().findObjsByType(ObjType::eAssistNPC).at(0); }

	// Reconnects. As after every login, the player first enters the town, and then returns to the trial.
	void reconnect()
	{
		// Copied first, because the loop sends the player through the town before it needs this id
		// again.
		const ObjId trial = player().scene;
		the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
		for(const ObjId scene : {TOWN, trial}) {
			enterScene(player(), scene);
			// The client must have completed one scene before the player is sent to the next.
			ASSERT_TRUE(wait([=] {
				return the<Game>().getSceneID() == scene.value() && the<SceneEntry>().isEnterSceneCompleted();
			}));
		}
	}
	// Calls the handler of the last cleared area directly, so the fight is won without a hit on
	// any monster.
	static void defeatAllMonsters() { the<SceneFeatures>().getCurrentFeature().onLastAreaCleared(); }
};
}

TEST_F(TrialTest, LostTrialCostsNoAttempt)
{
	startTrial(TOAD, EASY);
	// The hero must not die, so that running out of time is the one way to lose here. The limit of
	// 125 seconds leaves five beyond the two minutes.
	hero().invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	ASSERT_TRUE(wait([] { return isScreenOpen("DungeonFailUI"); }, 125)) << "the trial ends after two minutes";
	EXPECT_EQ(server().lastReceived<ReportTrialResult>()->result, 0);

	leaveResult();
	EXPECT_EQ(shownAttempts(TOAD), "2/2");
}

TEST_F(TrialTest, AbandonedTrialCostsNoAttempt)
{
	startTrial(TOAD, EASY);
	tap("btnExit");
	tapAlertButton("btnOk");
	waitForTrials();
	EXPECT_EQ(shownAttempts(TOAD), "2/2");
	// Unlike a trial lost to the clock, which reports the result 0, an abandoned one sends no
	// report.
	EXPECT_EQ(server().countReceived<ReportTrialResult>(), 0);
}

TEST_F(TrialTest, TrialIsLostWhenTheCartIsDestroyed)
{
	startCartTrial();
	// changeHp takes a difference. A cart with 500 points gets 1 - 500 = -499 and keeps one point.
	cart().changeHp(1 - cart().attr.hp); // The next hit destroys it.
	EXPECT_TRUE(wait([] { return isScreenOpen("DungeonFailUI"); }, 60));
}

TEST_F(TrialTest, TrialIsWonIfTheCartSurvives)
{
	startCartTrial();
	// Neither death of the hero nor loss of the cart may end the trial early, so it runs until its
	// time is up.
	hero().invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	cart().invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	EXPECT_TRUE(wait([] { return isScreenOpen("DungeonResultUI"); }, 155));
}

TEST_F(TrialTest, SurvivalTrialIsWonWhenTimeIsUp)
{
	startTrial(SURVIVAL, EASY);
	// Time works the other way round than in the trial of the toad: a hero who is still alive at
	// the end has won, and the report carries the result 1.
	hero().invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	ASSERT_TRUE(wait([] { return isScreenOpen("DungeonResultUI"); }, 185));
	EXPECT_EQ(server().lastReceived<ReportTrialResult>()->result, 1);
}

TEST_F(TrialTest, TrialCanBeWonAfterAReconnect)
{
	startTrial(TOAD, EASY);
	reconnect();
	defeatAllMonsters();
	EXPECT_TRUE(wait([] { return isScreenOpen("DungeonResultUI"); }));
}

// The first report of the victory may get lost, since it takes a while to notice a dead connection.
TEST_F(TrialTest, VictoryReportIsRepeatedWithTheSameKeyAfterAReconnect)
{
	startTrial(TOAD, EASY);
	// An ignored message is still recorded: its key is read below, and it counts as one of the two
	// reports expected at the end.
	server().ignoreMessage<ReportTrialResult>();
	defeatAllMonsters();
	tick(0.2);
	const int firstKey = server().lastReceived<ReportTrialResult>()->cipher_key;
	reconnect();
	defeatAllMonsters();
	tick(0.2);
	EXPECT_EQ(server().countReceived<ReportTrialResult>(), 2);
	EXPECT_EQ(server().lastReceived<ReportTrialResult>()->cipher_key, firstKey);
}

// Each trial is won before its time is up. In the trial of the cart that means defeating all attackers.
TEST_F(TrialTest, HeroOfTheRightLevelWinsTheHardestTrials)
{
	constexpr int DAYS_UNTIL_SUNDAY = 3; // on Sundays all trials are open
	advanceDays(DAYS_UNTIL_SUNDAY);
	// The first digit is the trial and the last one the difficulty, with the values of the two
	// enums: 402 is SURVIVAL at MEDIUM.
	player().data<TrialRecord>().passed = {102, 202, 402}; // the medium dungeons, which unlock the hard ones
	// Bonuses that a hero of this level usually has.
	setAttributesFrom(player(), "worn", {{BattleAttribute::total_attack, 178}, {BattleAttribute::hp, 620}});
	for(Trial trial : {TOAD, CART, SURVIVAL}) {
		startTrial(trial, HARD);
		hero().brain->start();
		// The limit of 119 seconds stays just below the two minutes after which the trial of the
		// toad is lost.
		EXPECT_TRUE(wait([] { return isScreenOpen("DungeonResultUI"); }, 119)) << trial;

		tick(5);
		EXPECT_TRUE(the<DungeonController>().getDungeonCollections().empty())
			<< "monsters drop nothing, as the server wouldn't credit it";

		leaveResult();
		// The next round opens the list again through startTrial, so this round must not leave it
		// open.
		TrialBarrierUI::closeDlg();
		tick(1);
	}
}

TEST_F(TrialTest, VipBonusGrowsWithTheDifficulty)
{
	constexpr int FODDER = 88050001, VIP_WITHOUT_BONUS = 0, VIP_WITH_BONUS = 4;
	// Ends one runner game as won and returns the fodder gained by it. The difference before and
	// after is taken because the bag keeps what earlier calls have put in.
	const auto countRewardedFodder = [this](int dungeon, int vip) {
		player().role.ga.vip = vip;
		player().data<TrialRecord>().currentDungeon = the<TrialBarrierCfg>().get_dungeon_by_id(dungeon);
		const int fodderBefore = player().data<Bag>().count(FODDER);
		onRunnerGameEnded(player(), true);
		return player().data<Bag>().count(FODDER) - fodderBefore;
	};
	// Subtracting the reward without a bonus cancels the basic one. In dungeon 302, VIP 4 must
	// bring 10 more than VIP 0, whatever the basic amount is.
	for(auto [dungeon, bonus] : {std::pair{301, 5}, {302, 10}})
		EXPECT_EQ(countRewardedFodder(dungeon, VIP_WITH_BONUS) - countRewardedFodder(dungeon, VIP_WITHOUT_BONUS), bonus)
			<< dungeon;
}

TEST_F(TrialTest, IconShowsTheRemainingTrials)
{
	the<Screens>().show("MainUIEntry");
	tick(1);
	// Without this check the comparison below would also hold with zero on both sides.
	EXPECT_GT(remainingTrialEntries(player()), 0);
	EXPECT_EQ(the<Functions>().timesLeft(FunctionIDS::TrialBarrier), remainingTrialEntries(player()));
}

TEST_F(TrialTest, AlertAboutMissingResourcesOpensIfTrialsAreUnlocked)
{
	the<RoleController>().setOpenFunctions({FunctionIDS::TrialBarrier});
	for(int kind : {LackOfResType::eCoin, LackOfResType::eStrategy, LackOfResType::eMountStone}) {
		showLackOfResAlert(kind);
		EXPECT_TRUE(wait(isAlertActive, 2)) << kind;
		// An alert left open would satisfy the wait of the next round before its own alert had
		// appeared.
		hideAlert();
	}
}
