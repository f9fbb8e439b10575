/*
 * Tests the ring, a ladder in which the player fights copies of other players for their ranks. The
 * tests with openUI go through the windows and watch the messages that the client sends. Others
 * work on the server's Ladder directly, where challenge returns a key that finishFight needs to
 * enter the result. Rank, reports and rewards belong to the server, so after a change there the
 * window has to be opened again or given time to show it.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "engine/Input.h"
#include "features/duel/LadderTest.h"
#include "features/ladder/FightReport.h"
#include "features/ring/RingController.h"
#include "features/ring/RingReportUI.h"
#include "features/ring/RingResultUI.h"
#include "features/ring/RingUI.h"
#include "gameserver/Town.h"

namespace {
const Shown ringWon([] { RingResultUI::showDlg(true, 50, 20, RewardItems{{RewardType::eArenaPoint, 60}}); });

class RingTest : public LadderTest<RingUI, FunctionIDS::Ring> {
protected:
	void startFight() override { tap(RingUI::getBuiltInstance()->node("btnChallenge")); }
};
}

TEST_F(RingTest, WinnerTakesTheRankOfTheDefeatedOpponent)
{
	openUI();
	const int rankBefore = the<RingController>().getRingInfo().rank;
	// The first opponent on the list stands 3 ranks above the player: at rank 50 it would be 47.
	EXPECT_EQ(readLabel("ttfRank1"), "第" + std::to_string(rankBefore - 3) + "名");

	// Two taps follow each other here, this one and that in startFightAndWait, but only one
	// challenge may reach the server.
	startFight();
	the<Input>().padDown("right"); // has no effect before the start signal
	startFightAndWait(); // taps the button a second time
	the<Input>().padUp("right");
	// The hero would have passed this position if the held direction had moved him before the
	// start signal.
	EXPECT_LT(hero().position().x, 1120);
	EXPECT_EQ(server().countReceived<ChallengeRingOpponent>(), 1);
	EXPECT_EQ(server().lastReceived<ChallengeRingOpponent>()->player_id, duel()->rival.player_id);
	EXPECT_EQ(duel()->opponent()->attr.hpLim, duel()->opponent()->attr.hp);

	duel()->opponent()->forceDeath();
	// Waits until the first report has arrived before the hero falls too. A second report would
	// contradict the victory, so the count is checked again after the result has opened.
	ASSERT_TRUE(wait([this] { return server().countReceived<ReportRingFight>(); }));
	hero().forceDeath(); // too late to change the result: the opponent fell first
	ASSERT_TRUE(wait([] { return RingResultUI::getBuiltInstance(); }, 20));
	EXPECT_EQ(server().countReceived<ReportRingFight>(), 1);
	EXPECT_EQ(readLabel("labelRank"), std::to_string(rankBefore - 3));
	EXPECT_EQ(readLabel("labelRankUp"), "3)");

	tap(RingResultUI::getBuiltInstance()->node("btnExit"));
	ASSERT_TRUE(wait([] { return RingUI::getBuiltInstance(); }));
	EXPECT_EQ(readLabel("ttfMyRank"), std::to_string(rankBefore - 3));
	// The pause between fights is shown as 4:50 to 4:59, which fits 5 minutes that began to run a
	// few seconds ago.
	EXPECT_TRUE(readLabel("ttfCD").starts_with("00:04:5")) << readLabel("ttfCD");
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 1);
}

TEST_F(RingTest, HeroWhoEntersAboveTheGroundCanBeHit)
{
	// Replaces the normal entry and puts the hero up in the air. He doesn't attack here, so the
	// loss of life can come only from an opponent who reaches him.
	server().answer<EnterScene>([](Player &player, const EnterScene &request) {
		constexpr int16_t ABOVE_THE_GROUND = 200;
		enterScene(player, request.scene_id, 1100, ABOVE_THE_GROUND);
	});
	openUI();
	startFightAndWait();
	EXPECT_TRUE(wait([this] { return hero().attr.hp < hero().attr.hpLim; }, 40));
}

TEST_F(RingTest, LeavingTheFightCountsAsADefeat)
{
	openUI();
	startFightAndWait();
	EXPECT_TRUE(duel()->askWhetherToLeave());
	EXPECT_EQ(alertText(), "此时离开将判为落败，是否退出？");
	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return RingResultUI::getBuiltInstance(); }, 20));
	// Result 2 stands for a defeat, as in the fight reports below.
	EXPECT_EQ(server().lastReceived<ReportRingFight>()->result, 2);
}

TEST_F(RingTest, DisconnectAtAnyMomentEndsTheFightCleanly)
{
	// The flag is true for the moments after a victory. The condition with the question opens it
	// itself, and only once the opponent is acting.
	disconnectAtEach({
		{"before the start signal", false, [this] { return duel() && duel()->opponent(); }},
		{"fighting", false, [this] { return duel() && duel()->opponent() && duel()->opponent()->isAIActive(); }},
		{"asked whether to leave", false,
		 [this] {
			 const bool isFighting = duel() && duel()->opponent() && duel()->opponent()->isAIActive();
			 return isFighting && duel()->askWhetherToLeave() && isAlertActive();
		 }},
		{"in the winner's pose", true, [this] { return hero().isPlayingVictoryPose(); }},
		{"reading the result", true, [] { return RingResultUI::getBuiltInstance(); }},
	});
	const int reportsBefore = server().countReceived<ReportRingFight>();
	hero().forceDeath();
	tick(1);
	EXPECT_EQ(server().countReceived<ReportRingFight>(), reportsBefore) << "a defeat in town isn't reported";
}

TEST_F(RingTest, ARefusedChallengeCanBeTriedAgain)
{
	openUI();
	for(int code = 1; code <= 3; code++) {
		// The code is captured by value, so the reply keeps the number of its own round. After a
		// refusal the window stays open and the screen is free, which lets the next round tap
		// again.
		server().answer<ChallengeRingOpponent>(
			[code](Player &, const ChallengeRingOpponent &) { return RingOpponentChallenged{.ret = uint8_t(code)}; });
		startFight();
		tick(0.3);
		EXPECT_FALSE(the<ScreenLock>().isLocked());
		EXPECT_TRUE(RingUI::getBuiltInstance());
	}
	EXPECT_EQ(server().countReceived<ChallengeRingOpponent>(), 3);
}

TEST_F(RingTest, FightReportsAndRankRewardArriveOvernight)
{
	openUI();
	// Wins against the first of the ladder on the server alone, without a scene, which puts the
	// player at rank 1 for the reward below.
	const auto challenge = ladder().challenge<RingOpponentChallenged>(ladder().playerAtRank(1));
	ladder().finishFight(challenge.cipher_key, true);
	// A full day includes each hour once, so the nightly reward is due no matter when the test
	// starts.
	the<WallClock>().advance(24 * 3600);
	tick(0.3);
	EXPECT_TRUE(the<RingController>().hasClaimableReward());

	RingUI::closeDlg();
	tick(0.5);
	openUI();
	tap("btnReports");
	tick(0.5);
	EXPECT_EQ(findList("nodeReport").get_total_cell(), 2);
	EXPECT_EQ(server().countReceived<MarkRingReportsRead>(), 1);

	RingReportUI::closeDlg();
	tick(0.5);
	tap("btnRewards");
	tick(0.5);
	// Read just before the claim, so the difference of 80 is the reward for rank 1 alone.
	const int goldBefore = player().role.ga.gold;
	EXPECT_EQ(readLabel("ttfMyRank"), "1");

	tap("btnGet");
	tick(0.3);
	EXPECT_EQ(player().role.ga.gold, goldBefore + 80);
	EXPECT_EQ(readLabel("ttfState"), "已领取");
	EXPECT_FALSE(the<RingController>().hasClaimableReward());
}

TEST_F(RingTest, PlayerGetsAReportWhenHisCopyIsDefeated)
{
	const auto rival = server().createRole("another", "阿九", 1, 1);
	Ladder rivalLadder(*rival, FunctionIDS::Ring);
	const int rankBefore = ladder().rank();
	// The rival joins directly behind the player. His victory therefore swaps two neighbours, and
	// the player drops by exactly one rank.
	ASSERT_EQ(rivalLadder.rank(), rankBefore + 1);
	const auto challenge = rivalLadder.challenge<RingOpponentChallenged>(player().id);
	ASSERT_TRUE(rivalLadder.finishFight(challenge.cipher_key, true));
	EXPECT_EQ(ladder().rank(), rankBefore + 1);
	EXPECT_EQ(ladder().unreadReports(), 1);
	const auto reports = ladder().reports<DATA_RING_REPORT>();
	ASSERT_EQ(reports.size(), 1u);
	EXPECT_EQ(reports[0].new_rank, rankBefore + 1);
}

// Otherwise two winners could take the same place.
TEST_F(RingTest, PlayerWhoIsFightingCannotBeChallenged)
{
	const auto rival = server().createRole("another", "阿九", 1, 1);
	Ladder rivalLadder(*rival, FunctionIDS::Ring);
	const ObjId bestPlayerId = ladder().playerAtRank(1);
	// A running fight blocks both sides: neither the challenged player nor the challenger can be
	// challenged until it ends.
	const int fightKey = ladder().challenge<RingOpponentChallenged>(bestPlayerId).cipher_key;
	EXPECT_EQ(rivalLadder.challenge<RingOpponentChallenged>(bestPlayerId).ret, Ladder::OPPONENT_FIGHTING);
	EXPECT_EQ(rivalLadder.challenge<RingOpponentChallenged>(player().id).ret, Ladder::OPPONENT_FIGHTING);
	// A lost fight has to release the opponent as well, so the rival's next challenge starts.
	ladder().finishFight(fightKey, false);
	EXPECT_EQ(rivalLadder.challenge<RingOpponentChallenged>(bestPlayerId).ret, Ladder::STARTED);
}

TEST_F(RingTest, NoAlertAboutGoldOpensAtTheDailyPurchaseLimit)
{
	openUI();
	// Runs one round more than the daily limit allows. The last one must be turned down quietly,
	// without asking the player for gold.
	for(int times = 0; times <= Ladder::PURCHASES_PER_DAY; times++) {
		for(int tap = 0; tap < 2; tap++) // the second tap comes before the reply
			the<RingController>().buyChallengeTimes();
		tick(0.1);
	}
	tick(0.5);
	EXPECT_EQ(readLabel("ttfLeftTimes"), "10");
	EXPECT_FALSE(isAlertActive());
}

TEST_F(RingTest, RefreshingOpponentsCostsTheConfirmedPrice)
{
	openUI();
	// With this delay the reply is still on its way 0.5 seconds after the confirmation, and has
	// arrived 0.5 seconds later.
	setLatency(0.4);
	tap("btnRefresh");
	tapAlertButton("btnOk");
	tick(0.5);
	tap("btnRefresh"); // before the reply to the first refresh
	EXPECT_FALSE(isAlertActive()) << "no question opens before the reply, as the price changes";

	tick(0.5);
	tap("btnRefresh");
	EXPECT_EQ(alertText(), "花费1000铜钱更换一批对手，是否刷新？");
}

TEST_F(RingTest, ReportsTellHowTheRankChanged)
{
	// fight_flag is 1 if the player was the challenger and 2 if he was challenged. fight_result is
	// seen from the player's side in both cases, 1 for won and 2 for lost. A smaller number is a
	// better rank, so 9 to 4 is a rise and 4 to 9 a fall.
	const std::pair<DATA_RING_REPORT, const char *> cases[] = {
		{{.defender_name = "甲", .fight_flag = 1, .fight_result = 1, .old_rank = 9, .new_rank = 4},
		 "你挑战了甲, 你胜了，排名升至第4名"},
		{{.defender_name = "甲", .fight_flag = 1, .fight_result = 1, .old_rank = 4, .new_rank = 4},
		 "你挑战了甲, 你胜了，排名仍为第4名"},
		{{.defender_name = "甲", .fight_flag = 1, .fight_result = 2, .old_rank = 4, .new_rank = 4},
		 "你挑战了甲, 你败了，排名仍为第4名"},
		{{.defender_name = "甲", .fight_flag = 2, .fight_result = 1, .old_rank = 4, .new_rank = 4},
		 "甲挑战了你，你胜了，排名仍为第4名"},
		{{.defender_name = "甲", .fight_flag = 2, .fight_result = 2, .old_rank = 4, .new_rank = 9},
		 "甲挑战了你，你败了，排名降至第9名"}};
	for(auto &[report, expected] : cases) {
		const auto line = createReportLine(report, "ring");
		std::string lineText;
		// The line consists of several labels, and their texts are joined in the order of the
		// children. The cast to a reference throws if a child is not a Label, so another kind of
		// node fails the test.
		for(Node *part : line->children())
			lineText += dynamic_cast<Label &>(*part).text();
		EXPECT_EQ(lineText, expected);
	}
}
