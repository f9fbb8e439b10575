/*
 * Plays a daily tournament from its qualifying fights through the knockout rounds to the hall of
 * fame, and checks entering, leaving, lost connections and server restarts. The tests move the
 * clock to the hours at which the server changes its phase, start a fight from MarsUI, and follow
 * it through Duel and ChallengeResultUI back to town. They read the server's side from Cup and
 * Battle, and push messages by hand where they need an exact moment. Phase, points and running
 * fights are shared through the server's Cup, so the order of clock jumps and added points
 * matters.
 */
#include "SavedData.h"
#include "Shown.h"
#include "config/Registry.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/Books.h"
#include "features/chat/TwoClients.h"
#include "features/duel/ChallengeResultUI.h"
#include "features/duel/DuelUI.h"
#include "features/duel/FromTown.h"
#include "features/mars/MarsController.h"
#include "features/mars/MarsPhase.h"
#include "features/mars/MarsUI.h"
#include "features/rank/RankRewardUI.h"
#include "gameserver/Battle.h"
#include "gameserver/Cup.h"
#include "gameserver/Mail.h"
#include "net/GameSocket.h"
#include "ui/Functions.h"
#include "ui/UIMgr.h"

namespace {
// The dialog is opened before the message is dispatched. Phase 1 selects the view of the
// qualifying round, and the ranking gets a single entry with default values.
const Shown selection([] {
	MarsUI::showDlg();
	the<GameSocket>().dispatchMessage(TournamentState{.phase = 1, .selection_info = {.rank_players = {{}}}});
});
const Shown fame([] { MarsHallOfFameUI::showDlg(); });
const Shown marsOver([] {
	ChallengeResultUI::showDlg(ChallengeResult{.desc = {"造成伤害", "9"}, .rewardItems = {{RewardType::eCoin, 5}}});
});

MarsController &tournament()
{
	return the<MarsController>();
}

// A day of the test server lasts one hour.
class MarsTest : public FromTown<MarsUI> {
protected:
	// The length is given in minutes, so one hour of the game's day takes 2.5 real minutes.
	MarsTest() { the<Days>().setDayLength(60); }

	// The clock only moves forward: an hour that has already passed today is reached tomorrow, so
	// going from 18 to 1 crosses midnight. The extra 0.1 seconds put the clock just behind the
	// full hour, and the tick lets both sides react to it.
	void advanceToHour(int hour)
	{
		the<WallClock>().advance(the<Days>().realSecondsUntil(hour) + 0.1);
		tick(1);
	}

	// The points have to be added between nine and twelve, while the qualifying round is open,
	// because they decide who takes part in the rounds that are under way at 13. Three points are
	// what a single won fight brings.
	void advanceToRounds()
	{
		advanceToHour(9);
		Cup::of(server()).addPoints(player().id, 3);
		advanceToHour(13);
	}

	// The button for entering a match of the rounds takes precedence. In the qualifying round it
	// isn't visible, and the other button starts the search for an opponent.
	void startFight() override { tap(findVisibleNode("btnEnter") ? "btnEnter" : "btnMatch"); }

	// The opponent is already in the scene while the start countdown runs, so his presence alone
	// doesn't mean that the fight has begun.
	bool isFighting() override
	{
		return duel() && duel()->opponent() && hero().side.enemyType && duel()->isCountingDown() &&
			   !isStartCountdownVisible();
	}

	// This returns before the victory, since the hero's AI still has to land that hit. Callers
	// wait for the pose or the result afterwards. The life is set through the battle's host, not
	// on the client's own Role object.
	void winFight() override // leaves the opponent 1 HP, for the hero's next hit
	{
		hero().AIStart();
		Battle::of(player())->sendToHost(SetFighterLife{.instance_id = duel()->opponent()->getInstID(), .hp = 1});
	}

	void allowNextFight() override { tournament().buy_ticket(); }

	// Title and content are compared as one string. After a qualifying fight the title says
	// "points gained" and the content is the number, while the result of a match has its whole
	// text in one of them.
	void winAndExpectResult(const std::string &resultText)
	{
		winFight();
		ASSERT_TRUE(wait([] { return ChallengeResultUI::getBuiltInstance(); }, 60));
		tick(0.5);
		EXPECT_EQ(readLabel("ttfDescTitle") + readLabel("ttfDescContent"), resultText);
	}

	static bool isStartCountdownVisible()
	{
		return the<Huds>().get<DuelUI>()->node("labelGameStartCountDown").visible();
	}
};
}

// Eight players take part. With days of ten minutes the whole tournament takes less than five.
TEST_F(MarsTest, TournamentWinnerLeadsTheHallOfFame)
{
	the<Days>().setDayLength(10);
	advanceToHour(9);
	const double startTime = the<WallClock>().now();
	openUI();
	startFightAndWait();
	// Tournament fights give the hero five times his usual life limit.
	EXPECT_EQ(hero().attr.hpLim, player().role.ba.hpLim * 5);
	winAndExpectResult("获得积分3");

	tap("btnClose");
	ASSERT_TRUE(wait([] { return MarsUI::getBuiltInstance(); }));
	EXPECT_EQ(readLabel("ttfMyPoint"), "3");
	EXPECT_EQ(readLabel("ttfTicket"), "4");

	// Three won matches lead from eight players to four, to two and to the champion. The player
	// wins each match with two rounds: the first result announces round 2, the second one the end
	// of the match.
	for(int match = 1; match <= 3; match++) {

		SCOPED_TRACE(match);
		openUI();
		ASSERT_TRUE(wait([this] { return findVisibleNode("btnEnter"); }, 120));
		tick(0.5);
		// startFightAndWait would return only after the start countdown, which is what the next
		// lines check.
		startFight();
		ASSERT_TRUE(wait([] { return duel() && duel()->opponent() && duel()->isCountingDown(); }));
		EXPECT_TRUE(isStartCountdownVisible());
		EXPECT_LE(duel()->getDisplayedSeconds(), 10);

		ASSERT_TRUE(wait([this] { return isFighting(); }, 20));

		winAndExpectResult("第2局即将开始");
		// The result between two rounds closes by itself, so it offers no button.
		EXPECT_FALSE(findVisibleNode("btnClose"));

		// isFighting doesn't look at the result dialog, so its end is awaited as well.
		ASSERT_TRUE(wait([this] { return !ChallengeResultUI::getBuiltInstance() && isFighting(); }, 20));
		// The defeated opponent must be on his feet again with his life restored. The margin of a
		// tenth allows for hits that land before this check.
		EXPECT_GT(duel()->opponent()->attr.hp, 0.9 * duel()->opponent()->attr.hpLim);
		EXPECT_NE(duel()->opponent()->getState(), ObjState::eLAY);

		winAndExpectResult(text("mars.match_result_1"));

		tap("btnClose");
		waitForTownAndCloseScreen();
		expectFightCleanedUp();
	}

	// Gives an empty string as long as no tournament is listed, so the caller can simply compare
	// names.
	const auto getLastChampion = [] {
		const auto &tournaments = tournament().getHallOfFameInfo().info_list;
		return tournaments.empty() ? "" : tournaments.back().name_1st;
	};

	// Each poll asks the server again and reads what earlier replies have brought, because the new
	// champion appears in the list only after the tournament has ended on the server.
	ASSERT_TRUE(wait(
		[&] {
			tournament().requestMarsHallOfFameInfo();
			return getLastChampion() == "灯影";
		},
		120));
	EXPECT_LT(the<WallClock>().now() - startTime, 300);
}

TEST_F(MarsTest, PointsAndChampionsSurviveAServerRestart)
{
	advanceToHour(9);
	openUI();
	startFightAndWait();
	winAndExpectResult("获得积分3");

	// From here on the test drives the restarted server itself, by calling the cup's update after
	// each move of the clock.
	const auto secondServer = restartServer(server());
	Cup &cup = Cup::of(*secondServer);
	cup.update(*secondServer);
	EXPECT_EQ(cup.pointsOf(secondServer->findPlayerByName("灯影")->id), 3);

	const size_t tournamentsBefore = cup.history().size();
	the<WallClock>().advance(the<Days>().realSecondsUntil(21));
	// At 21 the hours of the rounds have passed, but the phases still follow one another. Each
	// pass updates once and then lets the waiting time of that phase run out.
	for(int phase = 0; phase < MARS_PHASE::END; phase++) {
		cup.update(*secondServer);
		the<WallClock>().advance(41); // The server waits 40 seconds for a player who has a match.
	}

	ASSERT_EQ(cup.history().size(), tournamentsBefore + 1);
	// The text says that the player finished in the top eight. His three points qualified him, and
	// he lost his first match by not appearing.
	EXPECT_EQ(secondServer->findPlayerByName("灯影")->data<MailBox>().mails.back().content, "本届名次：八强")
		<< "the player is offline meanwhile";

	const auto lastServer = restartServer(*secondServer);
	EXPECT_EQ(Cup::of(*lastServer).history().size(), tournamentsBefore + 1);

	Cup::of(*lastServer).update(*lastServer);
	EXPECT_FALSE(Cup::of(*lastServer).hasFights()) << "the finished tournament isn't repeated";
}

TEST_F(MarsTest, FinishedTournamentInAnOlderFileIsNotRepeated)
{
	advanceToHour(8);
	Cup &cup = Cup::of(server());
	auto champions = cup.history();
	int day = the<Days>().dayNumber();
	Archive olderFile;
	olderFile(champions, day); // without the phase and the matches
	// The fields are turned into text and read back through a second archive, as if they came from
	// a saved file.
	Archive savedData(olderFile.toText());
	serializeKept("champions", player(), savedData);

	// By this hour a repeated tournament would have added a champion, so the unchanged length
	// shows that the day counts as finished.
	advanceToHour(21);
	EXPECT_EQ(cup.history().size(), champions.size());
}

TEST_F(MarsTest, PlayedRoundsAreNotRepeatedAfterAServerRestart)
{
	// Only matches with a nonzero state are listed. The name comes from the side with more won
	// rounds, so 2 to 1 for player_a gives his name. The order of the matches is part of the
	// string, so the comparison covers it too.
	const auto listWinners = [](const Cup &cup) {
		std::string winners;
		for(auto &match : cup.matches())
			if(match.state)
				winners += (match.round_a > match.round_b ? match.player_a : match.player_b).name + " ";
		return winners;
	};
	// The stop at nine lets the qualifying round begin before the clock moves on to the rounds.
	advanceToHour(9);
	advanceToHour(13);
	const Cup &cup = Cup::of(server());
	// Two empty strings would also be equal and prove nothing about the restart.
	ASSERT_FALSE(listWinners(cup).empty());

	const auto newServer = restartServer(server());
	const Cup &newCup = Cup::of(*newServer);
	EXPECT_EQ(newCup.phase(), cup.phase());
	EXPECT_EQ(listWinners(newCup), listWinners(cup));
}

TEST_F(MarsTest, OpponentWhoBurnsToDeathLoses)
{
	setLatency(0); // The burning lasts only a few seconds.
	constexpr int BURNING_SKILL = 30305; // a skill of fans, which sets the opponent on fire
	advanceToHour(9);
	openUI();
	startFightAndWait();
	Battle &battle = *Battle::of(player());
	const ObjId opponentId = duel()->opponent()->getInstID();
	const auto opponentLife = [&] { return battle.currentLife(opponentId); };
	const int64_t lifeBefore = opponentLife();
	// The skill has to be launched towards the opponent: `dir` is true if he stands to the right.
	const bool isOpponentRight = hero().position().x < duel()->opponent()->position().x;
	battle.sendToHost(ReportSkillMoveLaunched{.instance_id = player().id,
											  .dir = isOpponentRight,
											  .skill_id = BURNING_SKILL,
											  .skill_lv = 1,
											  .posture_index = 1});
	ASSERT_TRUE(wait([&] { return opponentLife() < lifeBefore; }, 5));

	tick(1.5); // until the skill's last direct hit
	// The life is lowered only now, so that the burning has to take the last point. The hero's AI
	// stays off for the same reason, which rules out winFight here.
	battle.sendToHost(SetFighterLife{.instance_id = opponentId, .hp = 1});
	ASSERT_TRUE(wait([] { return ChallengeResultUI::getBuiltInstance(); }, 10));
	tick(0.5);
	// Three points are the reward of a win, so the death by burning was counted for the player.
	EXPECT_EQ(readLabel("ttfDescContent"), "3");
}

TEST_F(MarsTest, DisconnectInTheQualifyingRoundEndsTheFightCleanly)
{
	advanceToHour(9);
	// The second condition also acts: once the fight runs, it asks to leave and then looks for the
	// alert. The last two moments come after winFight, because a pose and a result need a victory.
	disconnectAtEach({
		{"fighting", false, [this] { return isFighting(); }},
		{"asked whether to leave", false,
		 [this] { return isFighting() && duel()->askWhetherToLeave() && isAlertActive(); }},
		{"in the winner's pose", true, [] { return hero().isPlayingVictoryPose(); }},
		{"reading the result", true, [] { return ChallengeResultUI::getBuiltInstance(); }},
	});
}

// Each test begins at 13 with the player qualified, so btnEnter leads into his match of the
// knockout rounds.
class MarsRoundsTest : public MarsTest {
protected:
	MarsRoundsTest() { advanceToRounds(); }
	// A disconnect loses the match, so the next fight is in the next tournament.
	void allowNextFight() override { advanceToRounds(); }
};

TEST_F(MarsRoundsTest, DisconnectDuringAMatchEndsTheFightCleanly)
{
	disconnectAtEach({
		{"before the first round", false, [] { return duel() && duel()->opponent() && isStartCountdownVisible(); }},
		{"before the start signal", false, [] { return duel() && hero().side.enemyType; }},
		{"fighting", false, [this] { return isFighting(); }},
		{"between two rounds", true, [] { return ChallengeResultUI::getBuiltInstance(); }},
	});
}

TEST_F(MarsRoundsTest, LatePlayerJoinsTheRoundInProgress)
{
	openUI();
	startFight();
	// The duel exists, but its scene is still loading. The message pushed next must be kept until
	// the scene is ready, or the player would miss the round.
	ASSERT_TRUE(wait([] { return duel() && !the<SceneEntry>().isEnterSceneCompleted(); }));
	player().push(KnockoutRoundStarted{.self_x = 700,
									   .self_y = 150,
									   .self_battle_attr = {.hp = 70, .hpLim = 90},
									   .defender_x = 900,
									   .remain_time = 30});
	ASSERT_TRUE(wait([this] { return isFighting(); }, 6)) << "the player joins before the next round";
	EXPECT_EQ(hero().attr.hp, 70);
	EXPECT_EQ(hero().position().x, 700);
	EXPECT_EQ(server().lastReceived<ReportWalkStopped>()->x, 700) << "the client reports the hero's new position";

	// A result with match_result ends the match. It can be closed by hand despite its countdown,
	// unlike the result between two rounds.
	player().push(KnockoutFightResult{.fight_result = 1, .match_result = 1, .count_down = 5});
	tick(0.5);
	tap("btnClose");
	waitForTownAndCloseScreen();
}

TEST_F(MarsRoundsTest, AutomaticFightingWaitsForTheStartSignal)
{
	setLatency(0); // The test counts the seconds until the start signal.
	openUI();
	startFightAndWait();
	hero().AIStart();
	player().push(
		KnockoutRoundStarted{.self_x = 400, .self_battle_attr = {.hp = 900, .hpLim = 900}, .defender_x = 900});
	// One second after the message the start signal is still to come, so the hero's AI must be
	// paused. Three seconds later it must be running again, although the test has called AIStart
	// only once.
	tick(1);
	EXPECT_FALSE(hero().isAIActive());

	tick(3);
	EXPECT_TRUE(hero().isAIActive());

	player().push(KnockoutFightResult{.fight_result = 1, .next_round = 3, .count_down = 5});
	tick(0.5);
	EXPECT_FALSE(hero().isAIActive()) << "automatic fighting stops while the result is shown";

	player().push(
		KnockoutRoundStarted{.self_x = 400, .self_battle_attr = {.hp = 900, .hpLim = 900}, .defender_x = 900});
	// The pause for the result must not cancel automatic fighting either: it resumes with the next
	// round.
	tick(4);
	EXPECT_TRUE(hero().isAIActive());

	duel()->leave();
	waitForTownAndCloseScreen();
}

TEST_F(MarsRoundsTest, MatchResultCanArriveBetweenTwoRounds)
{
	openUI();
	startFightAndWait();
	player().push(KnockoutFightResult{.fight_result = 1, .next_round = 2});
	tick(0.5);
	EXPECT_TRUE(findVisibleNode("btnClose")) << "a result without a countdown has a close button";

	// ChallengeResultUI::showDlg ignores a call while a result is open. The open result of the
	// round must therefore give way first, or the player would never read how the match ended.
	player().push(KnockoutFightResult{.fight_result = 1, .match_result = 1, .count_down = 5});
	tick(0.5);
	EXPECT_EQ(readLabel("ttfDescContent"), text("mars.match_result_1"));

	tap("btnClose");
	waitForTownAndCloseScreen();
	expectFightCleanedUp();
}

TEST_F(MarsRoundsTest, PlayerWhoLeavesCannotEnterAgain)
{
	openUI();
	startFightAndWait();
	// In the qualifying round the same call opens an alert. In a match the player leaves without
	// being asked.
	EXPECT_TRUE(duel()->askWhetherToLeave());
	EXPECT_FALSE(isAlertActive());

	ASSERT_TRUE(wait([] { return MarsUI::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_FALSE(findVisibleNode("btnEnter"));

	// This sends the request without the button, to show that hiding the button isn't the only
	// thing that keeps the player out.
	tournament().enterKnockoutArena();
	tick(0.5);
	waitForTownAndCloseScreen();
	expectFightCleanedUp();

	// Leaving lost the whole match, so the player isn't part of the round at 15 either.
	advanceToHour(15);
	openUI();
	EXPECT_FALSE(findVisibleNode("btnEnter"));
}

TEST_F(MarsTest, PlayersHaveTimeToEnterAMatchAfterTheClockJumps)
{
	const auto getRound = [this] { return MARS_PHASE::getPhaseTab(Cup::of(server()).phase()); };
	advanceToHour(9);
	Cup::of(server()).addPoints(player().id, 3);
	// The jump passes the hours of several rounds at once. The server still stops at tab 4, where
	// the player may have a match to enter, and moves on to tab 6 only after its 40 seconds of
	// waiting.
	advanceToHour(17);
	EXPECT_EQ(getRound(), 4);

	the<WallClock>().advance(40);
	tick(1);
	EXPECT_EQ(getRound(), 6);
}

TEST_F(MarsTest, QualifyingRoundLastsUntilItsFightsAreOver)
{
	advanceToHour(9);
	openUI();
	// The search for an opponent begins just before the selection ends.
	the<WallClock>().advance(the<Days>().realSecondsUntil(12) - 1);
	startFightAndWait();
	tick(1);
	Cup &cup = Cup::of(server());
	// Twelve has passed, so the selection is closed to new fights, yet the phase must stay until
	// the fight in progress has ended.
	EXPECT_FALSE(cup.isSelectionOpen());
	EXPECT_EQ(MARS_PHASE::getPhaseTab(cup.phase()), MARS_PHASE::SELECTION);
	winAndExpectResult("获得积分3");
	EXPECT_NE(MARS_PHASE::getPhaseTab(cup.phase()), MARS_PHASE::SELECTION);
}

TEST_F(MarsTest, TournamentEndsEvenIfAMatchLastsPastMidnight)
{
	advanceToHour(18);
	Cup &cup = Cup::of(server());
	const size_t tournamentsBefore = cup.history().size();
	// Raising the counter by hand has the effect of a match that is still being fought. It must be
	// lowered again below, because the tournament can't end before that.
	cup.runningFights++;
	advanceToHour(1);
	EXPECT_TRUE(cup.hasFights());

	cup.runningFights--;
	tick(1);
	EXPECT_EQ(cup.history().size(), tournamentsBefore + 1);
	EXPECT_EQ(cup.phase(), 0);
}

TEST_F(MarsTest, QuarterFinalLoserGetsTheTopEightReward)
{
	advanceToRounds();
	advanceToHour(20); // The player misses his match.
	// The key of the reward depends on the kind of tournament, which is derived from the current
	// phase: either "cs_mars.rank_top8_reward" or "mars.rank_top8_reward".
	const std::string keyPrefix = MARS_PHASE::isCrossServer(Cup::of(server()).phase()) ? "cs_mars." : "mars.";
	const RegistryItem *displayedReward = the<Registry>().getItem(keyPrefix + "rank_top8_reward");
	const auto &receivedReward = player().data<MailBox>().mails.back().attachment;
	// The mail must contain what the registry entry promises, so both are brought into the same
	// form before they are compared.
	EXPECT_EQ(countRewards(receivedReward), countRewards(rewardsStrToRewardItems(displayedReward->value.text())));
}

TEST_F(MarsTest, EachTournamentPhaseShowsItsOwnView)
{
	advanceToHour(1); // The server's next phase begins at nine, so it doesn't interfere.
	// The phases form two series, and a phase of the second looks like the one nine before it: 12
	// corresponds to 3 and opens three tabs, 17 corresponds to 8 and opens all seven.
	struct {
		int phase;
		const char *view;
		int open; // number of enabled tabs, which are the floors of a pagoda
	} cases[] = {{0, "nodeNone", 0}, {1, "nodeSelection", 0},  {3, "nodeRounds", 3},  {8, "nodeRounds", 7},
				 {9, "nodeNone", 0}, {10, "nodeSelection", 0}, {12, "nodeRounds", 3}, {17, "nodeRounds", 7}};
	openUI();
	for(auto &testCase : cases) {
		SCOPED_TRACE(testCase.phase);
		player().push(TournamentState{uint8_t(testCase.phase)});
		tick(0.1);
		for(const char *view : {"nodeNone", "nodeSelection", "nodeRounds"})
			EXPECT_EQ(findVisibleNode(view) != nullptr, std::string(view) == testCase.view) << view;
		// Views without a pagoda have zero open tabs and skip this loop.
		for(int tab = 1; testCase.open && tab <= 7; tab++)
			EXPECT_EQ(isDialogButtonEnabled("btnTab" + std::to_string(tab)), tab <= testCase.open) << tab;
	}

	// Phase 0 ends the season and phase 1 begins it. This order leaves the season running for the
	// steps below.
	for(int phase : {0, 1}) {
		player().push(TournamentPhase{uint8_t(phase)});
		tick(1);
		EXPECT_EQ(the<Functions>().isInSeason(FunctionIDS::Mars), phase > 0);
	}

	tap("btnRewards");
	EXPECT_TRUE(RankRewardUI::getInstance());
	EXPECT_EQ(findList("nodeList").get_total_cell(), 8);

	player().push(TournamentPhase{2}); // while the rewards are open
	tick(1);
	tap("btnRewards");
	tick(0.5);
	ASSERT_TRUE(RankRewardUI::getBuiltInstance());
	// The new phase must not leave MarsUI in front: the rewards have to be the last of the showing
	// dialogs.
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), RankRewardUI::getBuiltInstance()->dialog());
}

TEST_F(MarsTest, OnlyPlayersWithAnOpenMatchCanEnter)
{
	const DATA_MARS_MATCH ownMatch{
		.match_id = ObjId(5), .phase = 3, .player_a = {.id = player().id, .career = 1, .gender = 1}};
	const DATA_MARS_MATCH otherMatch{
		.match_id = ObjId(4), .phase = 3, .player_a = {.id = ObjId(77), .career = 2, .gender = 2}};
	auto finishedMatch = ownMatch;
	finishedMatch.state = 1;
	// Entering takes four things: the icon is set, the player has a current match, this match is
	// listed, and it isn't over. Each of the rows after the first breaks exactly one of them.
	struct {
		const char *description;
		uint8_t icon;
		std::vector<DATA_MARS_MATCH> matches;
		ObjId match;
		bool canEnter;
	} cases[] = {{"the player's match is open", 1, {otherMatch, ownMatch}, ownMatch.match_id, true},
				 {"the matches haven't started", 0, {ownMatch}, ownMatch.match_id, false},
				 {"the player has no match", 1, {ownMatch}, ObjId(), false},
				 {"the player's match isn't listed", 1, {otherMatch}, ownMatch.match_id, false},
				 {"the match is over", 1, {finishedMatch}, ownMatch.match_id, false}};
	openUI();
	for(auto &testCase : cases) {
		SCOPED_TRACE(testCase.description);
		// The answer must be in place before the new phase is pushed, since the client then shows
		// what the server replies. The handler keeps its own copy of the row, because it stays
		// registered beyond this pass.
		server().answer<RequestTournamentState>([testCase](Player &, const RequestTournamentState &) {
			return TournamentState{
				.phase = 3, .promotion_matches = testCase.matches, .cur_promotion_match_id = testCase.match};
		});
		player().push(TournamentPhase{3, testCase.icon});
		tick(1);
		EXPECT_EQ(findVisibleNode("btnEnter") != nullptr, testCase.canEnter);
	}
}

TEST_F(MarsTest, ResultRunsItsCallbackOnCloseOrTimeout)
{
	int callCount = 0;
	const auto showResult = [&](std::optional<double> seconds) {
		ChallengeResultUI::showDlg(
			ChallengeResult{.won = true, .countDown = seconds, .callFunc = [&] { callCount++; }});
		tick(0.1);
	};

	showResult(3);
	showResult(9); // ignored, since a result is already open
	EXPECT_EQ(readLabel("ttfCountDown"), "3");

	// Together with the two ticks of 0.1 in showResult this makes 2.7 seconds, so the result is
	// still open. The next 0.6 lead to 3.3, past the countdown of 3.
	tick(2.5);
	EXPECT_TRUE(ChallengeResultUI::getBuiltInstance());

	tick(0.6);
	EXPECT_FALSE(ChallengeResultUI::getInstance());
	// Only the first result counts. The callback of the ignored one must not run.
	EXPECT_EQ(callCount, 1);

	showResult({});
	tap("btnClose");
	EXPECT_EQ(callCount, 2);

	// Zero means no countdown, just like an empty value, so the result is still open after five
	// seconds.
	showResult(0);
	tick(5);
	EXPECT_TRUE(ChallengeResultUI::getBuiltInstance());

	// A change of scene removes the result without running its callback, so the count stays at 2.
	enterScene(player(), FIRST_DUNGEON);
	tick(1);
	EXPECT_FALSE(ChallengeResultUI::getInstance());
	EXPECT_EQ(callCount, 2);
}

TEST_F(MarsTest, OpponentSearchIsCancelledOutsideTheTown)
{
	enterBarrier(41000201);
	// The search is confirmed when the player is already in a dungeon. The client must return to
	// its initial state and tell the server to stop, exactly once.
	the<GameSocket>().dispatchMessage(TournamentMatchingStarted{});
	tick(0.5);
	EXPECT_EQ(tournament().matching_state(), MatchingStateType::init);
	EXPECT_EQ(server().countReceived<StopTournamentMatching>(), 1);
}

// Two clients. Their players' points pair them with each other in the first round.
class MarsMatchTest : public TwoClientsTest {
protected:
	void advanceToHour(int hour)
	{
		// Each client has its own clock, so both are moved before time goes on. Two switches lead
		// back to the client that was active at first, and the loops below rely on this as well.
		for(int i = 0; i < 2; i++) {
			the<WallClock>().advance(the<Days>().realSecondsUntil(hour) + 0.1);
			switchClient();
		}
		tickAlternately(1);
	}
	void advanceToRounds()
	{
		for(int i = 0; i < 2; i++) {
			the<Days>().setDayLength(60);
			switchClient();
		}
		advanceToHour(9);
		// With these points, the players are third and sixth. So they meet when eight players are left.
		Cup::of(server()).addPoints(server().findPlayerByName("灯影")->id, 5);
		Cup::of(server()).addPoints(server().findPlayerByName("阿九")->id, 3);
		advanceToHour(13);
	}
	static Duel *duel() { return the<SceneFeatures>().getCurrentBout<Duel>(); }
};

TEST_F(MarsMatchTest, PlayerWinsIfTheOpponentQuitsBeforeEntering)
{
	advanceToRounds();
	tournament().enterKnockoutArena();
	tickAlternately(4);
	server().findPlayerByName("灯影")->line->disconnect();
	// Only the remaining client runs from here on. The time is long enough for the server to stop
	// waiting for the opponent and award the match.
	tick(30);
	ASSERT_TRUE(ChallengeResultUI::getBuiltInstance());
	EXPECT_EQ(readLabel("ttfDescContent"), text("mars.match_result_1"));
	tap("btnClose");
	tick(3);
}

TEST_F(MarsMatchTest, TwoPlayersFightAMatchToItsEnd)
{
	advanceToRounds();
	for(int i = 0; i < 2; i++) { // One player enters 12 seconds after the other.
		tournament().enterKnockoutArena();
		tickAlternately(12);
		switchClient();
	}

	for(int i = 0; i < 2; i++) { // The heroes face each other while they wait.
		ASSERT_TRUE(duel() && duel()->opponent());
		const MainRole &hero = *the<Game>().getMainRole();
		const Role &opponent = *duel()->opponent();
		// Each client is checked on its own: the hero on the left must look right and the one on
		// the right must look left.
		const bool isOpponentRight = hero.position().x < opponent.position().x;
		EXPECT_EQ(hero.isFaceLeft(), !isOpponentRight);
		EXPECT_EQ(opponent.isFaceLeft(), isOpponentRight);
		switchClient();
	}

	tickAlternately(14);
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(duel() && duel()->opponent());
		EXPECT_EQ(duel()->opponent()->getName(), i == 0 ? "灯影" : "阿九");
		EXPECT_EQ(duel()->opponent()->side.enemyType, ObjType::eMainRole);
		EXPECT_NE(the<Game>().getMainRole()->isFaceLeft(), duel()->opponent()->isFaceLeft());
		// Both heroes fight automatically, so the match needs no further input from the test.
		the<Game>().getMainRole()->AIStart();
		switchClient();
	}

	// This allows at most 300 steps and ends as soon as the server counts no running fight. Both
	// clients have to keep running, as each one controls a hero of the same match.
	for(int i = 0; i < 300 && Cup::of(server()).runningFights > 0; i++)
		tickAlternately(0.5);
	tickAlternately(1);
	int winners = 0;
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(ChallengeResultUI::getBuiltInstance());
		// The comparison adds 1 for a win and 0 otherwise. Either player may win, but the two
		// dialogs must name exactly one winner.
		winners += readLabel("ttfDescContent") == text("mars.match_result_1");
		tap("btnClose");
		switchClient();
	}
	EXPECT_EQ(winners, 1);

	tickAlternately(4);
	EXPECT_TRUE(the<Game>().isTown());
}
