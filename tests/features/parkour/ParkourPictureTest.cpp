/*
 * Plays the running game from its entrance through falls, revivals and the result back to town,
 * against a server whose replies some tests replace. The tests act on the run through the HUD,
 * posting score, power and joystick events instead of waiting for them to happen. The run exists
 * only as long as its HUD, so each test waits for the HUD before it reads the run. Most steps
 * depend on replies or scene changes and are therefore awaited with a condition, not a fixed time.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "TextsIn.h"
#include "app/GameMgr.h"
#include "battle/BattleEvent.h"
#include "config/tables/TrialBarrierCfg.h"
#include "core/Random.h"
#include "features/Books.h"
#include "features/GrownTest.h"
#include "features/parkour/ParkourController.h"
#include "features/parkour/ParkourEntrance.h"
#include "features/parkour/ParkourRanks.h"
#include "features/parkour/ParkourResult.h"
#include "features/parkour/ParkourRetry.h"
#include "features/parkour/ParkourShop.h"
#include "features/parkour/ParkourUI.h"
#include "features/role/RoleController.h"
#include "features/trial/TrialBarrierController.h"
#include "features/trial/TrialBarrierUI.h"
#include "gameserver/Runner.h"
#include "gameserver/Town.h"
#include "gameserver/Trials.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"

namespace {
const Shown retry([] { ParkourRetry::showDlg(ParkourRetry::Offer{[] {}, [] {}, 240}); });
const Shown hud([] { the<GameMgr>().getGameScene()->addNew<ParkourUI>(); });

// Nothing opens these screens yet: the server sends neither ranks nor goods.
void showRanks()
{
	ParkourRanking ranking{.player_rank = 4};
	const char *names[] = {"燕小七", "青衫客", "红缨",	 "凌霜",   "南山樵",
						   "白芷",	 "沈青霜", "柳三更", "陆行舟", "醉书生"};
	for(int i = 0; i < 10; i++)
		ranking.rank_players.push_back({i + 1, names[i], 45 - i, 1 + i % 3, 2860 - i * 190, 10000 - i * 540});
	ParkourRanks::showDlg(std::map<int, ParkourRanking>{{1, ranking}});
}
void showShop()
{
	std::vector<ParkourWare> goods;
	// The size is read before the item is added, so the third value rises from 30 for the first of
	// the goods to 240 for the eighth.
	for(int id : {88050001, 91280001, 91250001, 88061001, 91170001, 87020001, 91210001, 91300001})
		goods.push_back({id, getGoodName(id), int(goods.size() + 1) * 30, 25});
	ParkourShop::showDlg(goods, 1240);
}
const Shown ranks(showRanks), shop(showShop);

class ParkourPictureTest : public Grown<GamePictureTest> {
protected:
	void openEntrance()
	{
		ParkourEntrance::showDlg();
		ASSERT_TRUE(wait([] { return ParkourEntrance::getBuiltInstance(); }));
		tick(1);
	}

	void startRun()
	{
		openEntrance();
		tap("btnStartGame");
		// A failed ASSERT leaves just this function, not the test that called it. Waiting for the
		// scene as well as the HUD keeps a test from acting while the scene is still being
		// entered.
		ASSERT_TRUE(wait([] { return hud() && the<SceneEntry>().isEnterSceneCompleted(); }));
	}

	static ParkourUI *hud() { return the<Huds>().get<ParkourUI>(); }
	// This dereferences the HUD, so it may be called only once hud() has returned one.
	static const ParkourRun &run() { return hud()->getRun(); }

	// The stick's y axis points down, so the sign is turned: 1 steers up, -1 steers down and 0
	// lets go.
	static void steer(float up) { hud()->getJoystick()->post({.type = EventType::eJoystick, .stick = {0, -up}}); }
	static void losePower(double power)
	{
		hud()->battleEventListener({.type = EventType::eParkourPower, .value = -power});
	}

	struct RunResult {
		int score;
		double power;
	};
	// The result of steering by a fixed schedule, with this many frames per second.
	RunResult runAtFrameRate(int framesPerSecond)
	{
		// Seeding comes before the start, so that two runs with different frame rates draw the
		// same random numbers from the beginning.
		the<GameRandom>().seed(7);
		startRun();
		wait([] { return run().getDistance() > 0; });
		// Twelve rounds of three directions, each held for half a second, make 18 seconds at any
		// even frame rate: 15 frames a direction at 30 frames per second, 60 at 120.
		for(int round = 0; round < 12; round++)
			for(const float up : {1, -1, 0}) {
				steer(up);
				for(int frame = 0; frame < framesPerSecond / 2; frame++)
					client->tick(1.0 / framesPerSecond);
			}
		return {run().getScore(), run().getPower()};
	}
};
}

TEST_F(ParkourPictureTest, RunWithRevivalBringsRewardsForItsScore)
{

	openEntrance();
	savePicture("runner_start");
	tap("btnStartGame");
	ASSERT_TRUE(wait([] { return hud() && the<SceneEntry>().isEnterSceneCompleted(); }));
	ASSERT_TRUE(wait([] { return run().getScore() >= 100; }, 20)) << "the hero collects coins on the way";
	const Owned ownedBefore = ownedBy(player());
	savePicture("runner");
	// These points are added before the fall so that the run has opened chests by its end. The
	// rewards compared below need at least two entries.
	hud()->battleEventListener({.type = EventType::eParkourScore, .obj = the<Game>().getMainRole(), .value = 3000});

	// The loss is far above the power the hero has, so a single event is enough to make him fall.
	losePower(500);
	ASSERT_TRUE(wait([] { return ParkourRetry::getBuiltInstance(); }));
	tick(0.5);
	savePicture("runner_fallen");
	EXPECT_EQ(readLabel("ttfRebornCost"), "20");

	tap("ButtonRevive");
	ASSERT_TRUE(wait([] { return run().getPower() > 0 && !the<GameSpeed>().getPauseState(); }));
	tick(1);
	losePower(500);
	ASSERT_TRUE(wait([] { return ParkourRetry::getBuiltInstance(); }));
	EXPECT_EQ(readLabel("ttfRebornCost"), "40");

	ASSERT_TRUE(wait([] { return ParkourResult::getBuiltInstance(); }))
		<< "the result opens when the offer to revive has expired";
	tick(2);
	savePicture("runner_result");
	EXPECT_EQ(server().lastReceived<ReportRunnerResult>()->score, run().getScore());
	Owned expectedChange = countRewards(run().getRewards());
	EXPECT_GE(expectedChange.size(), 2u);

	// Only the first revival was accepted, so 20 gold is gone and the second price of 40 was never
	// paid. The entry is set, not added to, which holds only while the chests bring no gold.
	expectedChange[{RewardType::eGold, 0}] = -20;
	EXPECT_EQ(ownedBy(player()) - ownedBefore, expectedChange);

	tap("btnContinue");
	ASSERT_TRUE(wait([] { return the<Game>().isTown() && TrialBarrierUI::getBuiltInstance(); }));
	TrialBarrierUI::closeDlg();
	tick(1);
	// The entrance is opened again soon after a run, when the player still has to rest, so it
	// shows the button that ends the waiting time.
	openEntrance();
	savePicture("runner_rests");
	EXPECT_TRUE(findVisibleNode("btnCleanCD"));
}

TEST_F(ParkourPictureTest, ObstaclesInOtherLanesCostNoPower)
{
	constexpr float MIDDLE_Y = 76;
	constexpr double MAX_DRAINED_POWER = 15; // a fence alone costs as much, a cart more
	startRun();
	wait([] { return run().getDistance() > 0; });
	// The hero steers down until he has left the middle lane and then stays there, so the
	// obstacles he passes are in other lanes.
	steer(-1);
	ASSERT_TRUE(wait([] { return the<Game>().getMainRole()->position().y < MIDDLE_Y; }));
	steer(0);
	ASSERT_TRUE(wait([] { return run().getDistance() > 90; }, 20)) << "the hero gets past a fence and a cart";
	EXPECT_GT(run().getPower(), run().getPowerLimit() - MAX_DRAINED_POWER);
}

TEST_F(ParkourPictureTest, ScoreDoesNotDependOnFrameRate)
{
	const RunResult slow = runAtFrameRate(30);
	// The first run has to be left completely, with the town entered and the trial screen closed,
	// before the entrance can start a second one.
	the<ParkourController>().leave();
	ASSERT_TRUE(wait([] { return the<Game>().isTown() && TrialBarrierUI::getBuiltInstance(); }));
	TrialBarrierUI::closeDlg();
	tick(1);
	const RunResult fast = runAtFrameRate(120);
	EXPECT_GT(slow.score, 0);
	EXPECT_EQ(slow.score, fast.score);
	// Power drains by fractions of a second, whose sums differ slightly with the frame length, so
	// it is compared with a tolerance while the score must match exactly.
	EXPECT_NEAR(slow.power, fast.power, 0.01);
}

TEST_F(ParkourPictureTest, PlayerWithoutTokensCanBuyOne)
{
	player().dailyData<RunnerTokens>().left = 0;
	openEntrance();
	savePicture("runner_token");
	tap("btnBuyToken");
	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_EQ(readLabel("ttfToken"), "1");
	EXPECT_TRUE(findVisibleNode("btnStartGame"));
}

TEST_F(ParkourPictureTest, NoSecondOfferWhileATokenIsBeingBought)
{
	player().dailyData<RunnerTokens>().left = 0;
	openEntrance();
	setLatency(0.5);
	tap("btnBuyToken");
	tapAlertButton("btnOk");
	tap("btnBuyToken");
	// This is shorter than the latency of 0.5 seconds, so the reply to the purchase is still on
	// its way when the alert is checked.
	client->tick(0.1);
	EXPECT_FALSE(isAlertActive()) << "no second offer opens, as the price may change";

	tick(1);
	EXPECT_EQ(readLabel("ttfToken"), "1");
}

TEST_F(ParkourPictureTest, TwoTapsCostOneToken)
{
	const int tokensBefore = player().dailyData<RunnerTokens>().left;
	openEntrance();
	// No tick lies between the two calls, so the second comes before any reply to the first could
	// be handled.
	for(int i = 0; i < 2; i++)
		the<ParkourController>().enter(10);
	ASSERT_TRUE(wait([] { return hud() && the<SceneEntry>().isEnterSceneCompleted(); }));
	EXPECT_EQ(player().dailyData<RunnerTokens>().left, tokensBefore - 1);
}

TEST_F(ParkourPictureTest, RunEndsWhenRevivalReplyIsLost)
{
	// The handler returns nothing, so the client never gets a reply and has to end the run by
	// itself.
	server().answer<ReviveRunner>([](Player &, const ReviveRunner &) {});
	startRun();
	ASSERT_TRUE(wait([] { return run().getDistance() > 0; }));
	losePower(500);
	ASSERT_TRUE(wait([] { return ParkourRetry::getBuiltInstance(); }));
	tap("ButtonRevive");
	EXPECT_TRUE(wait([] { return ParkourResult::getBuiltInstance(); }, 15));
}

TEST_F(ParkourPictureTest, PlayerReturnsToTownWhenResultIsRefused)
{
	server().answer<ReportRunnerResult>([](Player &, const ReportRunnerResult &) { return RunnerResultAccepted{1}; });
	startRun();
	ASSERT_TRUE(wait([] { return run().getDistance() > 0; }));
	tap("btnExit");
	EXPECT_TRUE(the<GameSpeed>().getPauseState());

	tapAlertButton("btnCancel");
	EXPECT_FALSE(the<GameSpeed>().getPauseState());

	tap("btnExit");
	// The alert vanishes without either button being tapped. The exit button must still open a new
	// one afterwards, or the player could not leave the run.
	hideAlert(); // as if an alert of the server took its place
	tap("btnExit");
	tapAlertButton("btnOk");
	EXPECT_TRUE(wait([] { return the<Game>().isTown() && !the<GameSpeed>().getPauseState(); }));
}

TEST_F(ParkourPictureTest, SceneChangeDuringPausedRunEndsThePause)
{
	constexpr int TOWER = 5001005;
	startRun();
	ASSERT_TRUE(wait([] { return run().getDistance() > 0; }));
	losePower(500);
	ASSERT_TRUE(wait([] { return ParkourRetry::getBuiltInstance(); }));
	// The server moves the player while the offer to revive holds the game paused. The run must
	// end with its result and release the pause, or the new scene would stand still.
	enterScene(player(), ObjId(TOWER));
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted() && ParkourResult::getBuiltInstance(); }));
	EXPECT_FALSE(the<GameSpeed>().getPauseState());

	ParkourResult::closeDlg();
	tick(1);
	// Closing the result must not send the player back to town, since he has already been moved
	// elsewhere.
	EXPECT_EQ(the<Game>().getSceneID(), TOWER);
}

TEST_F(ParkourPictureTest, RunInATrialCostsNoToken)
{
	the<TrialBarrierController>().enter_trial_dungeon(*the<TrialBarrierCfg>().get_dungeon_by_id(301));
	ASSERT_TRUE(wait([] { return hud() && the<SceneEntry>().isEnterSceneCompleted(); }));
	EXPECT_EQ(player().dailyData<RunnerTokens>().left, 2) << "a run in a trial costs no token";

	ASSERT_TRUE(wait([] { return run().getDistance() > 0; }));
	// So many points exceed the last chest's score, which ends the run at once without any loss of
	// power.
	hud()->battleEventListener({.type = EventType::eParkourScore, .obj = the<Game>().getMainRole(), .value = 100000});
	ASSERT_TRUE(wait([] { return ParkourResult::getBuiltInstance(); })) << "no revival is offered after the last chest";
	tick(1);
	savePicture("runner_trial");
	tap("btnContinue");
	ASSERT_TRUE(wait([] { return TrialBarrierUI::getBuiltInstance(); }));
}

TEST_F(ParkourPictureTest, TrialWithoutChestBringsTheVipReward)
{
	constexpr int HARDER_TRIAL = 302, FODDER = 88050001;
	// The level is set on the client and the server alike, since each keeps its own copy.
	the<RoleController>().getRoleInfo().vip = player().role.ga.vip = 4;
	player().data<TrialRecord>().passed = {301};
	const int fodderBefore = player().data<Bag>().count(FODDER);
	the<TrialBarrierController>().enter_trial_dungeon(*the<TrialBarrierCfg>().get_dungeon_by_id(HARDER_TRIAL));
	ASSERT_TRUE(wait([] { return hud() && run().getDistance() > 0; }));
	// Leaving right after the start means that no chest has been opened, so the 10 pieces of
	// fodder can come only from the VIP reward.
	tap("btnExit");
	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return ParkourResult::getBuiltInstance(); }));
	tick(1);
	EXPECT_EQ(collectTexts(findList("nodeRewards")), "10");
	EXPECT_EQ(player().data<Bag>().count(FODDER), fodderBefore + 10);
}

TEST_F(ParkourPictureTest, RanksAndShop)
{
	showRanks();
	tick(1);
	EXPECT_EQ(readLabel("ttfMyRank"), "4");
	savePicture("runner_ranks");

	ParkourRanks::closeDlg();
	tick(1);
	showShop();
	tick(1);
	savePicture("runner_shop");
}
