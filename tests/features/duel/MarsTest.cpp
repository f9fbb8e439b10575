#include "AlertHand.h"
#include "Shown.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/GrownTest.h"
#include "features/duel/ChallengeResultUI.h"
#include "features/duel/Duel.h"
#include "features/duel/DuelUI.h"
#include "features/login/LoginEvents.h"
#include "features/mars/MarsController.h"
#include "features/mars/MarsUI.h"
#include "features/rank/RankRewardUI.h"
#include "gameserver/Battle.h"
#include "gameserver/Cup.h"
#include "gameserver/Town.h"
#include "hud/Huds.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"

namespace {
const Shown selection([] {
	MarsUI::showDlg();
	the<GameSocket>().dispatchMessage(SCMD58001{.phase = 1, .selection_info = {.rank_players = {{}}}});
});
const Shown fame([] { MarsHallOfFameUI::showDlg(); });
const Shown over([] {
	ChallengeResultUI::showDlg(ChallengeResult{.desc = {"造成伤害", "9"}, .rewardItems = {{RewardType::eCoin, 5}}});
});

MarsController &tournament()
{
	return the<MarsController>();
}

Duel *duel()
{
	return the<SceneFeatures>().current<Duel>();
}

// The server's days last an hour.
class MarsTest : public Grown<GameTest> {
protected:
	MarsTest() { the<Days>().last(60); }
	void goTo(int hour)
	{
		the<WallClock>().advance(the<Days>().until(hour) + 0.1);
		tick(1);
	}
	void open()
	{
		if(!MarsUI::getInstance())
			MarsUI::showDlg();
		ASSERT_TRUE(wait([] { return MarsUI::standing(); }));
		tick(0.5);
	}
	void enterSelection()
	{
		tap("btnMatch");
		ASSERT_TRUE(wait([] { return duel() && duel()->opponent() && duel()->countsDown(); }, 30));
	}
	void enterRound()
	{
		tap("btnEnter");
		ASSERT_TRUE(wait([] { return duel() && duel()->opponent(); }));
		EXPECT_TRUE(caption());
		EXPECT_LE(duel()->shownTime(), 10);
		ASSERT_TRUE(wait([] { return bool(the<Scene>().hero()->side.enemyType); }, 20));
	}
	static bool caption() { return the<Huds>().get<DuelUI>()->node("labelGameStartCountDown").visible(); }
	void win() // with the next blow
	{
		const ObjId robot = duel()->opponent()->getInstID();
		tick(3.5);
		EXPECT_FALSE(caption());
		the<Scene>().hero()->AIStart();
		Battle::of(player())->tell(CCMD12012{.instance_id = robot, .hp = 1});
		ASSERT_TRUE(wait([] { return ChallengeResultUI::standing(); }, 60));
		tick(0.5);
	}
	void backInTown()
	{
		ASSERT_TRUE(wait([] { return the<Game>().isTown() && MarsUI::standing(); }));
		EXPECT_FALSE(duel());
		EXPECT_EQ(tournament().matching_state(), MatchingStateType::init);
		EXPECT_FALSE(the<Game>().getMainRole()->side.enemyType);
		tick(0.5);
	}
};
}

TEST_F(MarsTest, WhoWinsEveryMatchStandsFirstInTheHallOfFame)
{
	goTo(9);
	open();
	enterSelection();
	EXPECT_EQ(the<Scene>().hero()->attr.hpLim, player().role.ba.hpLim * 5);
	win();
	EXPECT_EQ(label("ttfDescTitle") + label("ttfDescContent"), "获得积分3");
	tap("btnClose");
	backInTown();
	EXPECT_EQ(label("ttfMyPoint"), "3");
	EXPECT_EQ(label("ttfTicket"), "4");
	for(int hour : {13, 15, 18}) {
		SCOPED_TRACE(hour);
		goTo(hour);
		open();
		enterRound();
		win();
		EXPECT_EQ(label("ttfDescContent"), "第2局即将开始");
		EXPECT_FALSE(seen("btnClose"));
		ASSERT_TRUE(wait([] { return !ChallengeResultUI::standing(); }));
		ASSERT_TRUE(wait([] { return bool(the<Scene>().hero()->side.enemyType); }));
		EXPECT_EQ(duel()->opponent()->attr.hp, duel()->opponent()->attr.hpLim);
		win();
		EXPECT_EQ(label("ttfDescContent"), text("mars.match_result_1"));
		tap("btnClose");
		backInTown();
	}
	goTo(20);
	MarsHallOfFameUI::showDlg();
	tick(1);
	EXPECT_EQ(tournament().getHallOfFameInfo().info_list.back().name_1st, "灯影");
}

TEST_F(MarsTest, HoweverAFightIsLeftTheNextIsClean)
{
	const auto cut = [this] {
		the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
		EXPECT_FALSE(duel());
		enterScene(player(), TOWN);
	};
	goTo(9);
	open();
	enterSelection();
	cut();
	backInTown();
	enterSelection();
	EXPECT_TRUE(duel()->askToLeave());
	answerAlert("btnOk");
	backInTown();
	EXPECT_FALSE(ChallengeResultUI::getInstance());
	goTo(13);
	open();
	enterRound();
	EXPECT_TRUE(duel()->askToLeave());
	EXPECT_FALSE(isAlertActive());
	backInTown();
	EXPECT_FALSE(seen("btnEnter"));
	tournament().enterKnockoutArena();
	tick(0.5);
	EXPECT_TRUE(the<Game>().isTown());
}

TEST_F(MarsTest, EachPhaseHasItsView)
{
	struct {
		int phase;
		const char *view;
		int open; // floors of the pagoda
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
	tap("btnRewards");
	EXPECT_TRUE(RankRewardUI::getInstance());
	EXPECT_EQ(list("nodeList").get_total_cell(), 8);
}

TEST_F(MarsTest, OnlyWhoHasAMatchMayEnter)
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
	} cases[] = {{"it is his", 1, {others, mine}, mine.match_id, true},
				 {"nobody fights now", 0, {mine}, mine.match_id, false},
				 {"he has none", 1, {mine}, ObjId(), false},
				 {"he isn't among them", 1, {others}, mine.match_id, false},
				 {"it is over", 1, {fought}, mine.match_id, false}};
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

TEST_F(MarsTest, AChallengeEndsWithWhatItsModeWants)
{
	int called = 0;
	const auto show = [&](std::optional<double> seconds) {
		ChallengeResultUI::showDlg(ChallengeResult{.won = true, .countDown = seconds, .callFunc = [&] { called++; }});
		tick(0.1);
	};
	show(3);
	show(9); // there is one already
	EXPECT_EQ(label("ttfCountDown"), "3");
	tick(2.5);
	EXPECT_TRUE(ChallengeResultUI::standing());
	tick(0.6);
	EXPECT_FALSE(ChallengeResultUI::getInstance());
	EXPECT_EQ(called, 1);
	show({});
	tap("btnClose");
	EXPECT_EQ(called, 2);
	show(0);
	tick(5);
	EXPECT_TRUE(ChallengeResultUI::standing());
	enterScene(player(), FIRST_DUNGEON);
	tick(1);
	EXPECT_FALSE(ChallengeResultUI::getInstance());
	EXPECT_EQ(called, 2);
}
