/*
 * Plays ladder duels from the search to the return to town, first with one client against a bot,
 * then with two clients against each other. In the fight against a bot the client reports the
 * hits, while between two players the server decides, so the tests count ReportMatchedDuelLife to
 * tell the two apart. PvpTest supplies the steps that are special to the ladder, and its base
 * class runs them from town. PvpMatchTest switches between two clients, and calls such as ladder()
 * and duel() refer to the client that is current at that moment.
 */
#include "AlertHand.h"
#include "SavedData.h"
#include "Shown.h"
#include "features/chat/TwoClients.h"
#include "features/duel/FromTown.h"
#include "features/pvp/PvpController.h"
#include "features/pvp/PvpEntry.h"
#include "features/pvp/PvpResultUI.h"
#include "net/GameSocket.h"
#include "ui/Functions.h"

namespace {
const Shown reward([] {
	PvpPositionRewardUI::showDlg(RewardItems{{RewardType::eGold, 50}, {RewardType::eCoin, 500}});
});
const Shown fights([] {
	PvpEntry::showDlg();
	// The message goes straight into the client's socket, as if the server had sent it. Its single
	// empty report gives the list one row to show. The window has to be open first to receive it.
	the<GameSocket>().dispatchMessage(MatchedDuelState{.pvp_reports = {{}}});
});
const Shown rules([] { PvpIntroductionUI::showDlg(); });
const Shown pvpWon([] {
	PvpResultUI::showDlg(MatchedDuelResult{.fight_result = 1, .reward_factor = 2, .position_lv = 1});
});

PvpController &ladder()
{
	return the<PvpController>();
}

class PvpTest : public FromTown<PvpEntry> {
protected:
	void startFight() override { tap("btnMatch"); }
	// Needs a fight that has begun, because the opponent is used without a check.
	void winFight() override // leaves the opponent 1 HP, for the hero's next hit
	{
		duel()->opponent()->attr.hp = 1;
		hero().AIStart();
	}
	static bool isMatched() { return ladder().matching_state() == MatchingStateType::playing; }
};
}

TEST_F(PvpTest, ClientReportsEachHitAgainstABot)
{
	openUI();
	// The life in town has to be read before the fight, since the duel multiplies the limit by
	// hp_mult.
	const double lifeInTown = hero().attr.hpLim;
	startFight();
	ASSERT_TRUE(wait([this] { return readLabel("ttfMatch") == "取消匹配(29)"; }, 5));
	EXPECT_EQ(readLabel("ttfOpponentName"), "?");

	ASSERT_TRUE(wait(isMatched));
	EXPECT_EQ(readLabel("ttfOpponentName"), ladder().defenderInfo().name);

	ASSERT_TRUE(wait([this] { return isFighting(); }, 30));
	EXPECT_EQ(hero().attr.hpLim, lifeInTown * ladder().selfInfo().hp_mult);
	EXPECT_FALSE(hero().isFaceLeft());
	EXPECT_TRUE(duel()->opponent()->isFaceLeft());

	// The signal has already been handled when the fight began. Handling it again must not lock
	// the screen in the middle of the fight.
	player().push(AllPlayersLoaded{}); // a repeated start signal
	tick(0.1);
	EXPECT_FALSE(the<ScreenLock>().isLocked());

	winFight();
	ASSERT_TRUE(wait([] { return PvpResultUI::getBuiltInstance(); }, 60));
	// The last report names the bot, not the player, and its 0 HP is what makes the fight a
	// victory.
	EXPECT_EQ(server().lastReceived<ReportMatchedDuelLife>()->player_id, ladder().defenderInfo().id);
	EXPECT_EQ(server().lastReceived<ReportMatchedDuelLife>()->hp, 0);
	EXPECT_EQ(readLabel("ttfPositionName"), "初出茅庐");

	tap("btnExit");
	ASSERT_TRUE(wait([] { return PvpEntry::getBuiltInstance(); }));
	EXPECT_EQ(readLabel("ttfRemainTimes"), "7");
	EXPECT_EQ(readLabel("ttfMatch"), "开始匹配");

	waitForTownAndCloseScreen();
	expectFightCleanedUp();
	EXPECT_EQ(ladder().selfInfo().win_times, 1);
}

TEST_F(PvpTest, OpponentWhoBurnsToDeathLoses)
{
	openUI();
	startFightAndWait();
	duel()->opponent()->forceDeath(); // without a hit, as by burning
	ASSERT_TRUE(wait([] { return PvpResultUI::getBuiltInstance(); }, 20));
	PvpResultUI::closeDlg();
	waitForTownAndCloseScreen();
	EXPECT_EQ(ladder().selfInfo().win_times, 1);
}

TEST_F(PvpTest, LeavingAFightCountsAsADefeat)
{
	openUI();
	startFightAndWait();
	EXPECT_TRUE(duel()->askWhetherToLeave());
	EXPECT_EQ(alertText(), "此时离开将判为落败，是否退出？");

	tapAlertButton("btnOk");
	waitForTownAndCloseScreen();
	expectFightCleanedUp();
	EXPECT_EQ(ladder().selfInfo().total_fight_times, 1);
	EXPECT_EQ(ladder().selfInfo().win_times, 0);

	// A second fight has to start as well, which shows that nothing left over from the abandoned
	// one blocks it.
	openUI();
	startFightAndWait();
}

TEST_F(PvpTest, QuittingTheGameInAFightCountsAsADefeat)
{
	openUI();
	startFightAndWait();
	// An empty archive is written to, and one made from text is read from, so the same call saves
	// here and restores below. The snapshot is taken in the middle of the fight.
	Archive saved;
	serializeKept("pvp", player(), saved); // as if the server ended now
	duel()->askWhetherToLeave();
	tapAlertButton("btnOk");
	waitForTownAndCloseScreen();

	Archive restored(saved.toText());
	serializeKept("pvp", player(), restored);
	tick(0.2);
	// The client still holds the numbers from before the restore, so it has to ask again. A total
	// of 1 with 0 wins means that the snapshot already contained the defeat. If it were entered
	// only when the fight ends, the restored total would be 0.
	ladder().query_ui();
	tick(0.5);
	EXPECT_EQ(ladder().selfInfo().total_fight_times, 1);
	EXPECT_EQ(ladder().selfInfo().win_times, 0);
}

TEST_F(PvpTest, DisconnectAtAnyMomentEndsTheFightCleanly)
{
	// The flag is true for the two moments that come after a victory. The third condition also
	// acts: it opens the question itself, and && keeps it from doing so before the fight runs.
	disconnectAtEach({
		{"before the start signal", false, [] { return duel() && the<SceneEntry>().isEnterSceneCompleted(); }},
		{"fighting", false, [this] { return isFighting(); }},
		{"asked whether to leave", false,
		 [this] { return isFighting() && duel()->askWhetherToLeave() && isAlertActive(); }},
		{"in the winner's pose", true, [] { return hero().isPlayingVictoryPose(); }},
		{"reading the result", true, [] { return PvpResultUI::getBuiltInstance(); }},
	});
	const int reportsBefore = server().countReceived<ReportMatchedDuelLife>();
	hero().forceDeath();
	tick(1);
	EXPECT_EQ(server().countReceived<ReportMatchedDuelLife>(), reportsBefore) << "a defeat in town isn't reported";
}

TEST_F(PvpTest, PlayerMustConfirmAMatchWithoutRewards)
{
	openUI();
	tap("btnFactorFive");
	// The gold is changed on the server and then sent, so that the client knows about it before
	// the tap.
	player().role.ga.gold = 5;
	sendCurrencyAmount(player(), RewardType::eGold);
	player().dailyData<ModeTimes>().remaining[FunctionIDS::Pvp] = 0;
	ladder().query_ui();
	tick(0.5);
	tap("btnMatch");
	EXPECT_TRUE(isAlertActive());
	// Both obstacles exist now, too little gold for the chosen factor and no rewarded fights left.
	// The alert about the missing rewards must not be the first one.
	EXPECT_NE(alertText(), "今日收益次数已用完，继续对决将没有奖励，是否仍要匹配？");

	hideAlert();
	player().role.ga.gold = 500;
	sendCurrencyAmount(player(), RewardType::eGold);
	tick(0.5);
	tap("btnMatch");
	EXPECT_EQ(alertText(), "今日收益次数已用完，继续对决将没有奖励，是否仍要匹配？");
	EXPECT_EQ(server().countReceived<StartDuelMatching>(), 0);

	tapAlertButton("btnOk");
	tick(0.5);
	// Factor five is still chosen, but a match without rewards is requested with factor 1, so the
	// player doesn't pay for nothing.
	EXPECT_EQ(server().lastReceived<StartDuelMatching>()->reward_factor, 1);

	// Closing the window during the search has to stop it on the server too, or the player could
	// be matched while no longer waiting.
	PvpEntry::closeDlg();
	tick(1);
	EXPECT_EQ(server().countReceived<StopDuelMatching>(), 1);
	EXPECT_EQ(ladder().matching_state(), MatchingStateType::init);
}

TEST_F(PvpTest, RewardFactorIsTheOneThatWasPaidFor)
{
	std::optional<MatchedDuelResult> result;
	const auto subscription =
		the<GameSocket>().subscribeTo<MatchedDuelResult>([&](const MatchedDuelResult &reply) { result = reply; });
	openUI();
	startFight();
	ASSERT_TRUE(wait(isMatched));
	// This bypasses the controller and asks for factor 3 after the match was made with factor 1.
	// The server must keep the first one, or a player could raise the reward without paying.
	the<GameSocket>().send(StartDuelMatching{.reward_factor = 3}); // the server has found the opponent already
	ASSERT_TRUE(wait([this] { return isFighting(); }, 30));
	winFight();
	// The ASSERT also protects the next line, which reads the optional without a check.
	ASSERT_TRUE(wait([&] { return result.has_value(); }, 60));
	EXPECT_EQ(result->reward_factor, 1);
}

TEST_F(PvpTest, QuickSecondTapDoesNotStopTheSearch)
{
	setLatency(0); // The second tap has to follow quickly.
	openUI();
	tap("btnMatch");
	// The same button starts and stops the search. A tap 0.15 seconds after the first is ignored
	// as an accidental double tap, while the one after another 0.5 seconds does stop it.
	tick(0.15);
	tap("btnMatch");
	tick(0.5);
	EXPECT_EQ(ladder().matching_state(), MatchingStateType::waiting);

	tap("btnMatch");
	tick(0.5);
	EXPECT_EQ(ladder().matching_state(), MatchingStateType::init);
}

TEST_F(PvpTest, IconGlowsDuringBonusHours)
{
	// The order matters: false comes after true, so the second round checks that a lit icon goes
	// out.
	for(bool on : {true, false}) {
		player().push(MatchedDuelBonusActive{on});
		tick(0.1);
		EXPECT_EQ(the<Functions>().hasLiveEvent(FunctionIDS::Pvp), on);
	}
}

TEST_F(PvpTest, IconStopsGlowingIfTheBonusHourEndsDuringAReconnect)
{
	constexpr int BONUS_HOUR = 20;
	the<WallClock>().advance(the<Days>().realSecondsUntil(BONUS_HOUR));
	tick(0.5);
	EXPECT_TRUE(the<Functions>().hasLiveEvent(FunctionIDS::Pvp));

	// The bonus ends at 21, while the line is down, so the client can't be told at that moment. It
	// has to learn the current state when it connects again.
	player().line->disconnect();
	the<WallClock>().advance(3600);
	the<GameSocket>().connect();
	tick(2);
	EXPECT_FALSE(the<Functions>().hasLiveEvent(FunctionIDS::Pvp));
}

TEST(PvpRulesTest, WinRateIsRoundedUp)
{
	// 1 of 3 is 33.3 percent and becomes 34. Without any fights the result is 0, as there is
	// nothing to divide by.
	EXPECT_EQ(getWinRate(1, 3), 34);
	EXPECT_EQ(getWinRate(0, 0), 0);
	EXPECT_EQ(getWinRate(5, 5), 100);
}

TEST_F(PvpTest, AgeOfAFightReportIsRoundedUp)
{
	// A started unit counts in full: 59 seconds are 1 minute and 86401 seconds are 2 days. The
	// next larger unit begins exactly at 3600 and 86400, so 3599 seconds still read as 60 minutes.
	const std::pair<int, const char *> cases[] = {{0, "0分钟"},		 {59, "1分钟"},	 {3599, "60分钟"}, {3600, "1小时"},
												  {86399, "24小时"}, {86400, "1天"}, {86401, "2天"}};
	for(auto &[age, expected] : cases)
		EXPECT_EQ(formatReportAge(DATA_PVP_REPORT{.time = 1000}, 1000 + age), expected) << age;
}

// Two clients that search at the same time are matched with each other. The server decides their fight.
class PvpMatchTest : public TwoClientsTest {
protected:
	static Duel *duel() { return the<SceneFeatures>().getCurrentBout<Duel>(); }
	void startMatchingBoth()
	{
		// Two switches lead back to the client that was current before the call.
		for(int i = 0; i < 2; i++) {
			ladder().query_ui();
			ladder().start_matching(1);
			switchClient();
		}
	}
};

TEST_F(PvpMatchTest, PlayerFightsACopyOfAnOpponentWhoDisconnected)
{
	startMatchingBoth();
	tickAlternately(1);
	ASSERT_EQ(ladder().matching_state(), MatchingStateType::playing);
	// The match is already made, so the fight still takes place, and the opponent appears under
	// his name although his client is gone.
	server().findPlayerByName("灯影")->line->disconnect();
	tickAlternately(8);
	ASSERT_TRUE(duel());
	ASSERT_TRUE(duel()->opponent());
	EXPECT_EQ(duel()->opponent()->getName(), "灯影");
}

TEST_F(PvpMatchTest, FightStartsEvenIfAMatchedPlayerRestartsTheSearch)
{
	startMatchingBoth();
	tickAlternately(1);
	switchClient(); // The players are matched, and their fight begins in a moment.
	ladder().stop_matching();
	tickAlternately(0.3);
	ladder().start_matching(1);
	tickAlternately(8);
	for(int i = 0; i < 2; i++) {
		EXPECT_TRUE(duel());
		switchClient();
	}
}

TEST_F(PvpMatchTest, TwoSearchingPlayersFightEachOther)
{
	startMatchingBoth();
	tickAlternately(12);
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(duel() && duel()->opponent());
		MainRole &hero = *the<Game>().getMainRole();
		EXPECT_EQ(duel()->opponent()->getName(), ladder().defenderInfo().name);
		EXPECT_NE(hero.isFaceLeft(), duel()->opponent()->isFaceLeft());
		EXPECT_LT(duel()->getDisplayedSeconds(), 180);
		hero.AIStart();
		switchClient();
	}

	// Waits at most 500 * 0.5 = 250 seconds and looks only at the current client. The 4 seconds
	// after the loop give the other client time to show its result.
	for(int i = 0; i < 500 && !PvpResultUI::getBuiltInstance(); i++)
		tickAlternately(0.5);
	tickAlternately(4);
	int winners = 0;
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(PvpResultUI::getBuiltInstance());
		if(the<Game>().getMainRole()->attr.hp > 0)
			winners++;
		tap("btnExit");
		switchClient();
	}

	EXPECT_EQ(winners, 1);
	// Between two players neither client reports life, because otherwise each could claim a
	// different outcome.
	EXPECT_EQ(server().countReceived<ReportMatchedDuelLife>(), 0);

	tickAlternately(3);
	for(int i = 0; i < 2; i++) {
		EXPECT_TRUE(the<Game>().isTown());
		switchClient();
	}
}
