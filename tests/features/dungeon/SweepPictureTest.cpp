/*
 * Runs sweeps, which repeat a won barrier automatically, and compares what DungeonSweepUI shows
 * with CampaignSweep and the server's player. The fixture enters the game, grants experience and
 * stamina and reports the victories that the sweeps require. A sweep goes on when its window
 * closes, so several tests reopen the window for another barrier while runs are ending. Two tests
 * send the start request directly to the server and follow the stamina or the tokens it takes. The
 * last one covers paging, buying attempts and fighting on the elite screen.
 */
#include "AlertHand.h"
#include "GameTest.h"
#include "Shown.h"
#include "TextsIn.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "core/MultiLang.h"
#include "engine/Touch.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/CampaignSweep.h"
#include "features/dungeon/DungeonController.h"
#include "features/dungeon/DungeonRewardUI.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/dungeon/DungeonSweepUI.h"
#include "features/dungeon/EliteDungeonUI.h"
#include "features/login/LoginEvents.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"

namespace {
constexpr int FIRST = 41000201, ELITE = 41010101, SECOND_ELITE = 41010102;
const Shown sweep([] { DungeonSweepUI::showDlg({.number = FIRST}); });
const Shown elite([] { EliteDungeonUI::showDlg(); });

// A player of a higher level who has won the first barriers with three stars.
class SweepPictureTest : public GamePictureTest {
protected:
	SweepPictureTest()
	{
		enterGame();
		// A run costs 5 stamina, so the additional 500 would pay for 100 runs and the tests don't
		// fail for lack of it.
		giveRewards(player(), {{RewardType::eExp, 20000, 0}, {RewardType::ePs, 500, 0}});
		for(int barrier = FIRST; barrier <= 41000209; barrier++)
			winBarrier(barrier);
		winBarrier(ELITE);
		closeTownDialogs();
		the<Game>().getMainRole()->path.cancelAutoFindPath(); // The hero may be walking to a task.
		the<Game>().getMainRole()->stand();
	}
	Player &player() { return *server().findPlayerByName("灯影"); }
	// Reports the victory without a fight and checks that the client has learned of it.
	// GoogleTest's ASSERT macros need a function that returns void, so the check couldn't stand in
	// the constructor itself. A failure ends this function but not the setup.
	void winBarrier(int barrier)
	{
		the<GameSocket>().send(ReportBarrierWon{.barrier_id = barrier, .evaluation = 3});
		tick(0.1);
		ASSERT_EQ(the<Campaign>().getBarrierInfo(barrier)->evaluation, 3) << barrier;
	}
	// The window gets its barrier when it is shown, so changing the barrier means closing and
	// showing it again. A running sweep isn't affected.
	void reopenFor(const ScreenArg &barrier)
	{
		DungeonSweepUI::closeDlg();
		DungeonSweepUI::showDlg(barrier);
		tick(1);
	}
	// Returns once the client sees the sweep running. The first run hasn't ended by then, so three
	// runs are still left.
	void sweepThreeTimes(int barrier)
	{
		reopenFor({.number = barrier});
		tap("btn3Times");
		tap("btnStartSweep");
		ASSERT_TRUE(wait([] { return the<CampaignSweep>().isSweeping(); }));
	}
	static std::string translate(const char *key) { return text(key); }
};
}

TEST_F(SweepPictureTest, RunsFinishOneByOneAndCanBeStopped)
{
	DungeonSweepUI::showDlg({.number = FIRST});
	tick(1);
	EXPECT_EQ(readLabel("ttfState"), translate("dungeon.sweep.btn.startsweep"));

	tap("btn10Times"); // ignored without VIP
	tap("btn3Times");
	const int staminaBefore = player().role.ga.ps;
	tap("btnStartSweep");
	ASSERT_TRUE(
		wait([] { return the<CampaignSweep>().getSweepRemainTimes() == 2 && the<CampaignSweep>().isSweeping(); }));
	tick(0.3);
	savePicture("sweep");
	EXPECT_EQ(readLabel("ttfState"), translate("dungeon.sweep.btn.cancelsweep"));
	// This is the experience of one run, as the wait above ended with two of three runs left.
	EXPECT_EQ(readLabel("ttfExp"), "120");

	the<Event>().Trigger(ON_SOCKET_DISCONNECTED); // as in a short disconnect
	// After the disconnect the client takes the sweep for stopped while the server continues. The
	// report of the next run has to restore both the number of runs and the cancel label.
	ASSERT_TRUE(wait([] { return the<CampaignSweep>().getSweepRemainTimes() == 1; }));
	EXPECT_EQ(readLabel("ttfState"), translate("dungeon.sweep.btn.cancelsweep"));

	DungeonSweepUI::closeDlg(); // The sweep continues in the background.
	ASSERT_TRUE(wait([] { return the<CampaignSweep>().getSweepRemainTimes() == 0; }));
	EXPECT_FALSE(the<CampaignSweep>().isSweeping());
	// Three runs at 5 stamina make 15: neither the disconnect nor the closed window has cost a run
	// or charged one twice.
	EXPECT_EQ(player().role.ga.ps, staminaBefore - 3 * 5);

	DungeonSweepUI::showDlg({.number = FIRST});
	tick(1);
	setLatency(0); // The second tap has to follow quickly.
	tap("btn3Times");
	tap("btnStartSweep");
	ASSERT_TRUE(wait([] { return the<CampaignSweep>().isSweeping(); }));
	tap("btnStartSweep"); // A quick second tap doesn't stop the sweep.
	tick(0.5);
	EXPECT_TRUE(the<CampaignSweep>().isSweeping());

	tap("btnStartSweep");
	// The limit of 0.5 seconds keeps a sweep that merely runs out later from passing as a stopped
	// one.
	EXPECT_TRUE(wait([] { return !the<CampaignSweep>().isSweeping(); }, 0.5));
	EXPECT_EQ(readLabel("ttfState"), translate("dungeon.sweep.btn.startsweep"));

	tap("btnGoBack");
	tick(1);
	EXPECT_FALSE(DungeonSweepUI::getInstance());
}

TEST_F(SweepPictureTest, RewardsAreOnlyShownForTheSweptBarrier)
{
	const auto runsLeft = [] { return the<CampaignSweep>().getSweepRemainTimes(); };
	sweepThreeTimes(FIRST);

	reopenFor({.number = FIRST + 1});
	EXPECT_EQ(readLabel("ttfState"), translate("dungeon.sweep.btn.cancelsweep"));
	ASSERT_EQ(runsLeft(), 3);
	// A run of the first barrier ends while the window shows the second one. The button offers to
	// cancel whatever barrier is shown, but the rewards must stay hidden because they belong to
	// the other barrier.
	ASSERT_TRUE(wait([&] { return runsLeft() == 2; }));
	EXPECT_FALSE(findVisibleNode("nodeTotalGet"));

	reopenFor({.number = FIRST});
	ASSERT_TRUE(wait([&] { return runsLeft() == 1; }));
	EXPECT_TRUE(findVisibleNode("nodeTotalGet"));
	// Two runs at 120 make 240, so the total has to be kept outside the window that was closed in
	// between.
	EXPECT_EQ(readLabel("ttfExp"), "240") << "includes the run that ended while the other screen was open";
}

TEST_F(SweepPictureTest, MissingMaterialsAreCountedDuringAnotherBarriersSweep)
{
	constexpr int MATERIAL = 81500101; // a possible reward of the second barrier
	// Searches for the complete translated sentence with the number in it. The node is
	// dereferenced unchecked, so the sweep window has to be open.
	const auto isCountShown = [&](int count) {
		return isTextVisible(*findVisibleNode("nodeRewardShow"), text("dungeon.material_need", count));
	};
	sweepThreeTimes(FIRST);
	reopenFor({.number = FIRST + 1, .record = SerieWish{.needGoods = MATERIAL, .needNum = 5}});
	EXPECT_TRUE(isCountShown(5));

	// Pushing the progress by hand makes the result independent of what the real runs yield: 5
	// wanted minus 2 gained leaves 3.
	player().push(BarrierSweepProgress{.remain_num = 2, .reward_items = {{RewardType::eGoods, 2, MATERIAL}}});
	tick(0.5);
	EXPECT_TRUE(isCountShown(3));
}

TEST_F(SweepPictureTest, MaterialsGainedBeforeTheSweepAreNotMissing)
{
	constexpr int MATERIAL = 81500101; // a possible reward of the second barrier
	const int serie = the<BarrierSeriesCfg>().getSerieByBarrierId(FIRST + 1);
	DungeonSeriesUI::showDlg(SerieWish{serie, FIRST + 1, MATERIAL, 5});
	tick(1);
	DungeonRewardUI::closeDlg(); // the reward for all stars of the series
	// The material arrives while the series screen is already open with its wish for 5. The sweep
	// window opened next has to count the bag and ask for 3.
	putIntoBag(player(), MATERIAL, 2);
	tick(0.5);
	tap("btnSweep");
	tick(1);
	EXPECT_TRUE(isTextVisible(*findVisibleNode("nodeRewardShow"), text("dungeon.material_need", 3)));
}

TEST_F(SweepPictureTest, RewardsAreShownAfterAnotherSweepWasRefused)
{
	setLatency(0); // The refusal has to arrive before the first run ends.
	sweepThreeTimes(FIRST);
	the<Event>().Trigger(ON_SOCKET_DISCONNECTED); // The client takes the sweep for stopped until a run ends.
	reopenFor({.number = FIRST + 1});
	// As the client believes that nothing is running, this tap asks for a sweep of the second
	// barrier. The server still runs the first one and refuses.
	tap("btnStartSweep");
	tick(0.5);
	ASSERT_FALSE(the<CampaignSweep>().isSweeping());

	reopenFor({.number = FIRST});
	// The next report of a run makes the client see the sweep again. The refused request must not
	// have changed which barrier the rewards belong to, or the total would stay hidden here.
	ASSERT_TRUE(wait([] { return the<CampaignSweep>().isSweeping(); }));
	EXPECT_TRUE(findVisibleNode("nodeTotalGet"));
}

// An experienced player sweeps several bosses, one after the other.
TEST_F(SweepPictureTest, ClosingLeadsBackToTheBosses)
{
	EliteDungeonUI::showDlg();
	tick(1);
	DungeonSweepUI::showDlg({.number = ELITE});
	tick(1);
	tap("btnClose");
	tick(1);
	EXPECT_FALSE(DungeonSweepUI::getInstance());
	EXPECT_TRUE(EliteDungeonUI::getBuiltInstance());
}

TEST_F(SweepPictureTest, EliteBarriersHaveNoCardsToBuy)
{
	DungeonSweepUI::showDlg({.number = ELITE});
	tick(1);
	EXPECT_FALSE(findVisibleNode("btnAutoSelected"));
	savePicture("sweep_elite");

	// Gold is compared after the whole sweep, so an automatic purchase of cards in one of its runs
	// would show up.
	const int goldBefore = player().role.ga.gold;
	tap("btnStartSweep");
	ASSERT_TRUE(wait([] { return the<CampaignSweep>().isSweeping(); }));
	ASSERT_TRUE(wait([] { return !the<CampaignSweep>().isSweeping(); }));
	EXPECT_EQ(player().role.ga.gold, goldBefore);
}

// The first ten runs are free for a beginner.
TEST_F(SweepPictureTest, RunsBeyondTheFreeOnesCostTokens)
{
	constexpr int TOKEN = 91210001;
	putIntoBag(player(), TOKEN, 3);
	// Twelve runs minus ten free ones leave two that cost a token each, so one of the three tokens
	// remains.
	the<GameSocket>().send(StartBarrierSweep{.barrier_id = FIRST, .num = 12});
	tick(0.2);
	EXPECT_TRUE(wait([this] { return player().data<Bag>().count(TOKEN) == 1; }, 60));
	// The wait above ends as soon as the count reaches 1; these seconds show that no further token
	// is taken.
	tick(5);
	EXPECT_EQ(player().data<Bag>().count(TOKEN), 1);
}

// Without the pause, the sweep could use up the stamina that the server takes for the victory.
TEST_F(SweepPictureTest, SweepPausesDuringAFight)
{
	player().role.ga.ps = 3 * 5; // enough for three runs, or for two runs and the fight
	// The line above changes the server's number alone, so the client has to be told about it.
	sendCurrencyAmount(player(), RewardType::ePs);
	int rewardedRuns = 0;
	const auto progressSubscription =
		the<GameSocket>().subscribeTo<BarrierSweepProgress>([&](const BarrierSweepProgress &progress) {
			// Progress can also be reported without rewards, and such a message doesn't stand for
			// a finished run.
			if(!progress.reward_items.empty())
				rewardedRuns++;
		});
	// Stays empty until the reply comes, which keeps "no answer yet" apart from the result 0.
	std::optional<int> victoryResult;
	const auto victorySubscription =
		the<GameSocket>().subscribeTo<BarrierWon>([&](const BarrierWon &reply) { victoryResult = reply.ret; });

	the<GameSocket>().send(StartBarrierSweep{.barrier_id = FIRST, .num = 3});
	enterBarrier(FIRST);
	tick(12);
	the<GameSocket>().send(ReportBarrierWon{.barrier_id = FIRST, .evaluation = 3});
	ASSERT_TRUE(wait([&] { return victoryResult.has_value(); }));
	EXPECT_EQ(victoryResult, 0);

	the<DungeonController>().leaveDungeon();
	ASSERT_TRUE(wait([] { return the<Game>().isTown() && !the<CampaignSweep>().isSweeping(); }, 30));
	EXPECT_EQ(rewardedRuns, 2) << "no stamina is left for a third run";
	EXPECT_EQ(player().role.ga.ps, 0);
}

TEST_F(SweepPictureTest, EliteScreenStartsFightsAndReopensAfterwards)
{
	EliteDungeonUI::showDlg();
	tick(2);
	savePicture("elite");
	const auto selectedRow = [&] { return findList("nodeBarrierList").get_selectedIndex(); };
	EXPECT_EQ(selectedRow(), 2); // the first barrier that isn't won yet

	const Node &list = *findVisibleNode("nodeBarrierList");
	const Vec2 middle = list.localToWorld({list.size().width / 2, list.size().height / 2});
	// The touch moves far to the left at the same height, which would be a swipe if it ended on
	// the list.
	the<TouchDispatcher>().beginTouch(0, middle);
	the<TouchDispatcher>().endTouch(0, {1, middle.y});
	tick(1);
	EXPECT_EQ(selectedRow(), 2) << "a swipe that ends beside the list turns no page";

	tap("btnNextChapter");
	tick(1);
	EXPECT_EQ(selectedRow(), 5);

	tap("btnPrevChapter");
	tick(1);
	// Paging forward and back doesn't restore the row that was selected at first: it goes from 2
	// to 5 and then to 1.
	EXPECT_EQ(selectedRow(), 1);

	tap("menuItemBuyTimes");
	tick(1);
	tapAlertButton("btnOk");
	EXPECT_TRUE(wait([] { return the<Campaign>().getBarrierInfo(ELITE)->remain_times == 3; }));

	the<Campaign>().setOpenNextState(false);
	EliteDungeonUI::closeDlg();
	tick(1);
	// The argument preselects the barrier, so btnEnter leads there without a tap on a row.
	EliteDungeonUI::showDlg(ScreenArg{.number = SECOND_ELITE});
	tick(1);
	tap("btnEnter");
	ASSERT_TRUE(wait([] { return the<Game>().getSceneID() == SECOND_ELITE; }));
	tick(3);
	the<DungeonController>().leaveDungeon();
	ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
	// Nothing here shows the screen, so it has to reopen by itself after the return to town.
	EXPECT_TRUE(wait([] { return EliteDungeonUI::getBuiltInstance() != nullptr; }));
}
