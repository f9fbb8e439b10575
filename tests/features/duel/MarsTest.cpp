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
const Shown selection([] {
	MarsUI::showDlg();
	the<GameSocket>().dispatchMessage(SCMD58001{.phase = 1, .selection_info = {.rank_players = {{}}}});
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
	MarsTest() { the<Days>().setDayLength(60); }
	void goTo(int hour)
	{
		the<WallClock>().advance(the<Days>().realSecondsUntil(hour) + 0.1);
		tick(1);
	}
	void goToTheRounds()
	{
		goTo(9);
		Cup::of(server()).addPoints(player().id, 3);
		goTo(13);
	}
	void challenge() override { tap(seen("btnEnter") ? "btnEnter" : "btnMatch"); }
	bool fights() override
	{
		return duel() && duel()->opponent() && hero().side.enemyType && duel()->isCountingDown() && !caption();
	}
	void win() override // leaves the opponent 1 HP, for the hero's next hit
	{
		hero().AIStart();
		Battle::of(player())->sendToHost(CCMD12012{.instance_id = duel()->opponent()->getInstID(), .hp = 1});
	}
	void rest() override { tournament().buy_ticket(); }
	void seeResult(const std::string &words)
	{
		win();
		ASSERT_TRUE(wait([] { return ChallengeResultUI::getBuiltInstance(); }, 60));
		tick(0.5);
		EXPECT_EQ(label("ttfDescTitle") + label("ttfDescContent"), words);
	}
	static bool caption() { return the<Huds>().get<DuelUI>()->node("labelGameStartCountDown").visible(); }
};
}

// Eight players take part. With days of ten minutes the whole tournament takes less than five.
TEST_F(MarsTest, WinnerOfEveryMatchLeadsTheHallOfFame)
{
	the<Days>().setDayLength(10);
	goTo(9);
	const double began = the<WallClock>().now();
	open();
	fight();
	EXPECT_EQ(hero().attr.hpLim, player().role.ba.hpLim * 5);
	seeResult("获得积分3");
	tap("btnClose");
	ASSERT_TRUE(wait([] { return MarsUI::getBuiltInstance(); }));
	EXPECT_EQ(label("ttfMyPoint"), "3");
	EXPECT_EQ(label("ttfTicket"), "4");
	for(int match = 1; match <= 3; match++) {
		SCOPED_TRACE(match);
		open();
		ASSERT_TRUE(wait([this] { return seen("btnEnter"); }, 120));
		tick(0.5);
		challenge();
		ASSERT_TRUE(wait([] { return duel() && duel()->opponent() && duel()->isCountingDown(); }));
		EXPECT_TRUE(caption());
		EXPECT_LE(duel()->getDisplayedSeconds(), 10);
		ASSERT_TRUE(wait([this] { return fights(); }, 20));
		seeResult("第2局即将开始");
		EXPECT_FALSE(seen("btnClose"));
		ASSERT_TRUE(wait([this] { return !ChallengeResultUI::getBuiltInstance() && fights(); }, 20));
		EXPECT_GT(duel()->opponent()->attr.hp, 0.9 * duel()->opponent()->attr.hpLim);
		EXPECT_NE(duel()->opponent()->getState(), ObjState::eLAY);
		seeResult(text("mars.match_result_1"));
		tap("btnClose");
		backInTown();
		expectClean();
	}
	const auto champion = [] {
		const auto &all = tournament().getHallOfFameInfo().info_list;
		return all.empty() ? "" : all.back().name_1st;
	};
	ASSERT_TRUE(wait(
		[&] {
			tournament().requestMarsHallOfFameInfo();
			return champion() == "灯影";
		},
		120));
	EXPECT_LT(the<WallClock>().now() - began, 300);
}

TEST_F(MarsTest, PointsAndChampionsSurviveAServerRestart)
{
	goTo(9);
	open();
	fight();
	seeResult("获得积分3");
	const auto next = reopen(server());
	Cup &cup = Cup::of(*next);
	cup.update(*next);
	EXPECT_EQ(cup.pointsOf(next->findPlayerByName("灯影")->id), 3);
	const size_t before = cup.history().size();
	the<WallClock>().advance(the<Days>().realSecondsUntil(21));
	for(int phase = 0; phase < MARS_PHASE::END; phase++) {
		cup.update(*next);
		the<WallClock>().advance(41); // The server waits 40 seconds for a player who has a match.
	}
	ASSERT_EQ(cup.history().size(), before + 1);
	EXPECT_EQ(next->findPlayerByName("灯影")->data<MailBox>().mails.back().content, "本届名次：八强")
		<< "the player is offline meanwhile";
	const auto last = reopen(*next);
	EXPECT_EQ(Cup::of(*last).history().size(), before + 1);
	Cup::of(*last).update(*last);
	EXPECT_EQ(Cup::of(*last).phase(), 0) << "the finished tournament isn't repeated";
}

TEST_F(MarsTest, OpponentWhoBurnsToDeathLoses)
{
	slowLine(0); // The burning lasts only a few seconds.
	constexpr int BURNS = 30305; // a skill of fans, which sets the opponent on fire
	goTo(9);
	open();
	fight();
	Battle &battle = *Battle::of(player());
	const ObjId other = duel()->opponent()->getInstID();
	const auto life = [&] { return battle.currentLife(other); };
	const int64_t before = life();
	const bool right = hero().position().x < duel()->opponent()->position().x;
	battle.sendToHost(
		CCMD12009{.instance_id = player().id, .dir = right, .skill_id = BURNS, .skill_lv = 1, .posture_index = 1});
	ASSERT_TRUE(wait([&] { return life() < before; }, 5));
	tick(1.5); // until the skill's last direct hit
	battle.sendToHost(CCMD12012{.instance_id = other, .hp = 1});
	ASSERT_TRUE(wait([] { return ChallengeResultUI::getBuiltInstance(); }, 10));
	tick(0.5);
	EXPECT_EQ(label("ttfDescContent"), "3");
}

TEST_F(MarsTest, DisconnectDuringTheSelectionEndsTheFightCleanly)
{
	goTo(9);
	cutLineAt({
		{"fighting", false, [this] { return fights(); }},
		{"asked whether to leave", false, [this] { return fights() && duel()->askToLeave() && isAlertActive(); }},
		{"in the winner's pose", true, [] { return hero().isVictorious(); }},
		{"reading the result", true, [] { return ChallengeResultUI::getBuiltInstance(); }},
	});
}

class MarsRoundsTest : public MarsTest {
protected:
	MarsRoundsTest() { goToTheRounds(); }
	// A disconnect loses the match, so the next fight is in the next tournament.
	void rest() override { goToTheRounds(); }
};

TEST_F(MarsRoundsTest, DisconnectDuringAMatchEndsTheFightCleanly)
{
	cutLineAt({
		{"before the first round", false, [] { return duel() && duel()->opponent() && caption(); }},
		{"before the start signal", false, [] { return duel() && hero().side.enemyType; }},
		{"fighting", false, [this] { return fights(); }},
		{"between two rounds", true, [] { return ChallengeResultUI::getBuiltInstance(); }},
	});
}

TEST_F(MarsRoundsTest, LatePlayerJoinsTheRoundInProgress)
{
	open();
	challenge();
	ASSERT_TRUE(wait([] { return duel() && !the<SceneEntry>().isEnterSceneCompleted(); }));
	player().push(SCMD58011{
		.self_x = 700, .self_y = 150, .self_battle_attr = {.hp = 70, .hpLim = 90}, .defender_x = 900, .remain_time = 30});
	ASSERT_TRUE(wait([this] { return fights(); }, 6)) << "the player joins before the next round";
	EXPECT_EQ(hero().attr.hp, 70);
	EXPECT_EQ(hero().position().x, 700);
	EXPECT_EQ(server().lastReceived<CCMD12008>()->x, 700) << "the client reports the hero's new position";
	player().push(SCMD58013{.fight_result = 1, .match_result = 1, .count_down = 5});
	tick(0.5);
	tap("btnClose");
	backInTown();
}

TEST_F(MarsRoundsTest, AutomaticFightingWaitsForTheStartSignal)
{
	slowLine(0); // The test counts the seconds until the start signal.
	open();
	fight();
	hero().AIStart();
	player().push(SCMD58011{.self_x = 400, .self_battle_attr = {.hp = 900, .hpLim = 900}, .defender_x = 900});
	tick(1);
	EXPECT_FALSE(hero().isAIActive());
	tick(3);
	EXPECT_TRUE(hero().isAIActive());
	player().push(SCMD58013{.fight_result = 1, .next_round = 3, .count_down = 5});
	tick(0.5);
	EXPECT_FALSE(hero().isAIActive()) << "automatic fighting stops while the result is shown";
	player().push(SCMD58011{.self_x = 400, .self_battle_attr = {.hp = 900, .hpLim = 900}, .defender_x = 900});
	tick(4);
	EXPECT_TRUE(hero().isAIActive());
	duel()->leave();
	backInTown();
}

TEST_F(MarsRoundsTest, AMatchMayBeDecidedBetweenTwoRounds)
{
	open();
	fight();
	player().push(SCMD58013{.fight_result = 1, .next_round = 2});
	tick(0.5);
	EXPECT_TRUE(seen("btnClose")) << "a result without a countdown has a close button";
	player().push(SCMD58013{.fight_result = 1, .match_result = 1, .count_down = 5});
	tick(0.5);
	EXPECT_EQ(label("ttfDescContent"), text("mars.match_result_1"));
	tap("btnClose");
	backInTown();
	expectClean();
}

TEST_F(MarsRoundsTest, PlayerWhoLeavesCannotEnterAgain)
{
	open();
	fight();
	EXPECT_TRUE(duel()->askToLeave());
	EXPECT_FALSE(isAlertActive());
	ASSERT_TRUE(wait([] { return MarsUI::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_FALSE(seen("btnEnter"));
	tournament().enterKnockoutArena();
	tick(0.5);
	backInTown();
	expectClean();
	goTo(15);
	open();
	EXPECT_FALSE(seen("btnEnter"));
}

TEST_F(MarsTest, SkippedHoursLeaveTimeToEnterAMatch)
{
	const auto round = [this] { return MARS_PHASE::getPhaseTab(Cup::of(server()).phase()); };
	goTo(9);
	Cup::of(server()).addPoints(player().id, 3);
	goTo(17);
	EXPECT_EQ(round(), 4);
	the<WallClock>().advance(40);
	tick(1);
	EXPECT_EQ(round(), 6);
}

TEST_F(MarsTest, TheSelectionLastsUntilItsFightsAreOver)
{
	goTo(9);
	open();
	// The search for an opponent begins just before the selection ends.
	the<WallClock>().advance(the<Days>().realSecondsUntil(12) - 1);
	fight();
	tick(1);
	Cup &cup = Cup::of(server());
	EXPECT_FALSE(cup.isSelectionOpen());
	EXPECT_EQ(MARS_PHASE::getPhaseTab(cup.phase()), MARS_PHASE::SELECTION);
	seeResult("获得积分3");
	EXPECT_NE(MARS_PHASE::getPhaseTab(cup.phase()), MARS_PHASE::SELECTION);
}

TEST_F(MarsTest, TournamentEndsEvenIfAMatchLastsPastMidnight)
{
	goTo(18);
	Cup &cup = Cup::of(server());
	const size_t before = cup.history().size();
	cup.runningFights++;
	goTo(1);
	EXPECT_TRUE(cup.hasFights());
	cup.runningFights--;
	tick(1);
	EXPECT_EQ(cup.history().size(), before + 1);
	EXPECT_EQ(cup.phase(), 0);
}

TEST_F(MarsTest, PlayerWhoLosesAmongTheLastEightGetsTheirReward)
{
	goToTheRounds();
	goTo(20); // The player misses his match.
	const std::string kind = MARS_PHASE::isCrossServer(Cup::of(server()).phase()) ? "cs_mars." : "mars.";
	const RegistryItem *shown = the<Registry>().getItem(kind + "rank_top8_reward");
	const auto &prize = player().data<MailBox>().mails.back().attachment;
	EXPECT_EQ(owned(prize), owned(rewardsStrToRewardItems(shown->value.text())));
}

TEST_F(MarsTest, EachPhaseHasItsView)
{
	goTo(1); // The server's next phase begins at nine, so it doesn't interfere.
	struct {
		int phase;
		const char *view;
		int open; // number of enabled tabs, which are the floors of a pagoda
	} cases[] = {{0, "nodeNone", 0}, {1, "nodeSelection", 0},  {3, "nodeRounds", 3},  {8, "nodeRounds", 7},
				 {9, "nodeNone", 0}, {10, "nodeSelection", 0}, {12, "nodeRounds", 3}, {17, "nodeRounds", 7}};
	open();
	for(auto &it : cases) {
		SCOPED_TRACE(it.phase);
		player().push(SCMD58001{uint8_t(it.phase)});
		tick(0.1);
		for(const char *view : {"nodeNone", "nodeSelection", "nodeRounds"})
			EXPECT_EQ(seen(view) != nullptr, std::string(view) == it.view) << view;
		for(int tab = 1; it.open && tab <= 7; tab++)
			EXPECT_EQ(enabled("btnTab" + std::to_string(tab)), tab <= it.open) << tab;
	}
	for(int phase : {0, 1}) {
		player().push(SCMD58000{uint8_t(phase)});
		tick(1);
		EXPECT_EQ(the<Functions>().isInSeason(FunctionIDS::Mars), phase > 0);
	}
	tap("btnRewards");
	EXPECT_TRUE(RankRewardUI::getInstance());
	EXPECT_EQ(list("nodeList").get_total_cell(), 8);
	player().push(SCMD58000{2}); // while the rewards are open
	tick(1);
	tap("btnRewards");
	tick(0.5);
	ASSERT_TRUE(RankRewardUI::getBuiltInstance());
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), RankRewardUI::getBuiltInstance()->dialog());
}

TEST_F(MarsTest, OnlyPlayersWithAnOpenMatchCanEnter)
{
	const DATA_MARS_MATCH mine{
		.match_id = ObjId(5), .phase = 3, .player_a = {.id = player().id, .career = 1, .gender = 1}},
		others{.match_id = ObjId(4), .phase = 3, .player_a = {.id = ObjId(77), .career = 2, .gender = 2}};
	auto fought = mine;
	fought.state = 1;
	struct {
		const char *why;
		uint8_t icon;
		std::vector<DATA_MARS_MATCH> matches;
		ObjId match;
		bool may;
	} cases[] = {{"the player's match is open", 1, {others, mine}, mine.match_id, true},
				 {"the matches haven't started", 0, {mine}, mine.match_id, false},
				 {"the player has no match", 1, {mine}, ObjId(), false},
				 {"the player's match isn't listed", 1, {others}, mine.match_id, false},
				 {"the match is over", 1, {fought}, mine.match_id, false}};
	open();
	for(auto &it : cases) {
		SCOPED_TRACE(it.why);
		server().answer<CCMD58001>([it](Player &, const CCMD58001 &) {
			return SCMD58001{.phase = 3, .promotion_matches = it.matches, .cur_promotion_match_id = it.match};
		});
		player().push(SCMD58000{3, it.icon});
		tick(1);
		EXPECT_EQ(seen("btnEnter") != nullptr, it.may);
	}
}

TEST_F(MarsTest, ResultRunsItsCallbackOnCloseOrTimeout)
{
	int called = 0;
	const auto show = [&](std::optional<double> seconds) {
		ChallengeResultUI::showDlg(ChallengeResult{.won = true, .countDown = seconds, .callFunc = [&] { called++; }});
		tick(0.1);
	};
	show(3);
	show(9); // ignored, since a result is already open
	EXPECT_EQ(label("ttfCountDown"), "3");
	tick(2.5);
	EXPECT_TRUE(ChallengeResultUI::getBuiltInstance());
	tick(0.6);
	EXPECT_FALSE(ChallengeResultUI::getInstance());
	EXPECT_EQ(called, 1);
	show({});
	tap("btnClose");
	EXPECT_EQ(called, 2);
	show(0);
	tick(5);
	EXPECT_TRUE(ChallengeResultUI::getBuiltInstance());
	enterScene(player(), FIRST_DUNGEON);
	tick(1);
	EXPECT_FALSE(ChallengeResultUI::getInstance());
	EXPECT_EQ(called, 2);
}

TEST_F(MarsTest, SearchIsCancelledOutsideTheTown)
{
	enterBarrier(41000201);
	the<GameSocket>().dispatchMessage(SCMD58002{});
	tick(0.5);
	EXPECT_EQ(tournament().matching_state(), MatchingStateType::init);
	EXPECT_EQ(server().countReceived<CCMD58003>(), 1);
}

// Two clients. Their players' points pair them with each other in the first round.
class MarsMatchTest : public TwoClientsTest {
protected:
	void goTo(int hour)
	{
		for(int i = 0; i < 2; i++) {
			the<WallClock>().advance(the<Days>().realSecondsUntil(hour) + 0.1);
			turn();
		}
		pass(1);
	}
	void goToTheRounds()
	{
		for(int i = 0; i < 2; i++) {
			the<Days>().setDayLength(60);
			turn();
		}
		goTo(9);
		Cup::of(server()).addPoints(server().findPlayerByName("灯影")->id, 5);
		Cup::of(server()).addPoints(server().findPlayerByName("阿九")->id, 4);
		goTo(13);
	}
	static Duel *duel() { return the<SceneFeatures>().getCurrentBout<Duel>(); }
};

TEST_F(MarsMatchTest, PlayerWinsIfTheOpponentQuitsBeforeEntering)
{
	goToTheRounds();
	tournament().enterKnockoutArena();
	pass(4);
	server().findPlayerByName("灯影")->line->disconnect();
	tick(30);
	ASSERT_TRUE(ChallengeResultUI::getBuiltInstance());
	EXPECT_EQ(label("ttfDescContent"), text("mars.match_result_1"));
	tap("btnClose");
	tick(3);
}

TEST_F(MarsMatchTest, TwoPlayersFightAMatchToItsEnd)
{
	goToTheRounds();
	for(int i = 0; i < 2; i++) { // One player enters 12 seconds after the other.
		tournament().enterKnockoutArena();
		pass(12);
		turn();
	}
	for(int i = 0; i < 2; i++) { // The heroes face each other while they wait.
		ASSERT_TRUE(duel() && duel()->opponent());
		const MainRole &hero = *the<Game>().getMainRole();
		const Role &other = *duel()->opponent();
		const bool right = hero.position().x < other.position().x;
		EXPECT_EQ(hero.isFaceLeft(), !right);
		EXPECT_EQ(other.isFaceLeft(), right);
		turn();
	}
	pass(14);
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(duel() && duel()->opponent());
		EXPECT_EQ(duel()->opponent()->getName(), i == 0 ? "灯影" : "阿九");
		EXPECT_EQ(duel()->opponent()->side.enemyType, ObjType::eMainRole);
		EXPECT_NE(the<Game>().getMainRole()->isFaceLeft(), duel()->opponent()->isFaceLeft());
		the<Game>().getMainRole()->AIStart();
		turn();
	}
	for(int i = 0; i < 300 && Cup::of(server()).runningFights > 0; i++)
		pass(0.5);
	pass(1);
	int winners = 0;
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(ChallengeResultUI::getBuiltInstance());
		winners += label("ttfDescContent") == text("mars.match_result_1");
		tap("btnClose");
		turn();
	}
	EXPECT_EQ(winners, 1);
	pass(4);
	EXPECT_TRUE(the<Game>().isTown());
}
