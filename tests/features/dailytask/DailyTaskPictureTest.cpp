/*
 * Saves pictures of the board, the events of its cells and its fights, and checks a few labels and
 * nodes beside each. A test usually sets the server's board state, throws onto a chosen cell and
 * waits for the alert, message or screen that follows. It then waits a moment longer, so that the
 * picture shows a finished animation. The fights are decided by killing one side or by letting
 * them run to their end.
 */
#include "AlertHand.h"
#include "PictureSteps.h"
#include "TextsIn.h"
#include "WindowPictureTest.h"
#include "features/GrownTest.h"
#include "features/dailytask/BoardFights.h"
#include "features/dailytask/ChallengeMirrorUI.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DailyTaskUI.h"
#include "features/dailytask/GambleUI.h"
#include "features/dailytask/MirrorRankRewardUI.h"
#include "features/dailytask/MirrorResultUI.h"
#include "features/duel/ChallengeResultUI.h"
#include "gameserver/BoardGame.h"
#include "gameserver/Guilds.h"
#include "net/messages/pt_13.h"

namespace {
class DailyTaskPictureTest : public Grown<PictureSteps<WindowPictureTest>> {
protected:
	// The enum is unscoped so that its cells convert to the int of throwOntoCell().
	enum Cell { CITY = 5, BOX = 8, DIE = 9, BASIN = 11, DIVINATION = 13, OTHER_CITY = 14, GAMBLE = 17, MIRROR = 18 };

	DailyTaskPictureTest() : Grown(42, 5000000) {}

	BoardGame &board() { return player().data<BoardGame>(); }
	static Node &piece() { return *DailyTaskUI::getDailyTaskRole(); }

	// Puts the piece so far back that the forced number ends on the cell: for BOX with the default
	// throw it starts on 4 and walks to 8. The state must be set before the screen opens.
	void throwOntoCell(int cell, int number = 4)
	{
		board().cell = cell - number;
		board().nextThrows = {number};
		openScreen<DailyTaskUI>();
		tap("btnThrow");
	}
	void waitForQuestion()
	{
		constexpr double SECONDS_TO_OPEN = 0.5;
		// A failed ASSERT leaves only this helper; the calling test runs on.
		ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
		tick(SECONDS_TO_OPEN);
	}
	void waitForMessage(const std::string &message)
	{
		constexpr double SECONDS_TO_APPEAR = 0.3;
		// Searches the texts of the whole stage, so the message may be part of a longer text in
		// any layer.
		const auto isShown = [&] { return collectTexts(*the<Theatre>().stage()).find(message) != std::string::npos; };
		ASSERT_TRUE(wait(isShown, 20)) << message;
		tick(SECONDS_TO_APPEAR);
	}
};
// Each test runs once per window size; the width in the picture's name keeps the two results
// apart.
INSTANTIATE_TEST_SUITE_P(Windows, DailyTaskPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(DailyTaskPictureTest, BoardAndLuckyDice)
{
	board().round = 14;
	board().luckyDice = 2;
	board().cell = 23;
	openScreen<DailyTaskUI>();
	savePictureWithWidth("board");
	EXPECT_EQ(readLabel("ttfRound"), "13") << "completed rounds";
	EXPECT_EQ(readLabel("ttfLuckyDiceNum"), "2");

	tap("btnLuckyDice");
	tick();
	savePictureWithWidth("board_lucky");
	EXPECT_TRUE(findVisibleNode("nodeLuckyDiceSelection"));
}

// ---------------------------------------------------------------- a throw

TEST_P(DailyTaskPictureTest, DiceRollBeforeThePieceWalks)
{
	// Starts on cell 1. Eight is more than one die can show, so the picture has two dice.
	throwOntoCell(DIE, 8);
	const Vec2 start = piece().position();
	tick(1);
	savePictureWithWidth("board_throw");
	// The piece has to stand still while the dice roll; a walk that starts within the first second
	// fails here.
	EXPECT_EQ(piece().position(), start);

	ASSERT_TRUE(wait([&] { return piece().position().distance(start) > 100; }));
	savePictureWithWidth("board_walk");
}

TEST_P(DailyTaskPictureTest, LevelUpIsShownAroundThePiece)
{
	constexpr int LEVEL = 36;
	throwOntoCell(DIE);
	player().push(HeroAttributesChanged{{{LEVEL, 43}}});
	// The effect is a sibling of the piece, not its child, so it is recognised by its depth among
	// the children of their common parent.
	const auto hasEffect = [] {
		const auto isEffect = [](const Node *node) { return node->depth() == int(LayerOrder::eULTips); };
		return std::ranges::any_of(piece().parent()->children(), isEffect);
	};
	// The level arrives during the throw, but its effect is held back until the throw is over,
	// hence the long wait.
	ASSERT_TRUE(wait(hasEffect, 30));
	tick(0.7);
	savePictureWithWidth("board_level");
}

TEST_P(DailyTaskPictureTest, RoundIsCompleted)
{
	board().round = 14;
	// A goal beyond the last cell makes the piece pass the end of the round: it starts on 26 and
	// walks over 27, 28 and 1 to 2.
	throwOntoCell(LAST_CELL + 2);
	waitForMessage("完成第14圈");
	savePictureWithWidth("board_round");
	EXPECT_EQ(readLabel("ttfRound"), "14");
}

// ---------------------------------------------------------------- events of the cells

TEST_P(DailyTaskPictureTest, BoxIsOpened)
{
	throwOntoCell(BOX);
	waitForMessage("打开银宝箱");
	savePictureWithWidth("board_box");
}

TEST_P(DailyTaskPictureTest, CityOfAnotherGuildDemandsAToll)
{
	throwOntoCell(CITY);
	waitForQuestion();
	savePictureWithWidth("board_city");
	EXPECT_TRUE(findVisibleNode("btnPayToll"));
}

TEST_P(DailyTaskPictureTest, CityOfTheOwnGuildRewardsThePlayer)
{
	constexpr int OWNER_OF_CITY = 4, NO_POST = 0;
	// The same cell demands a toll from strangers, so the player must join the owning guild before
	// the throw.
	joinGuild(guilds(server())[OWNER_OF_CITY], player(), NO_POST);
	throwOntoCell(CITY);
	waitForQuestion();
	savePictureWithWidth("board_city_own");
	EXPECT_TRUE(findVisibleNode("btnDonate"));
}

TEST_P(DailyTaskPictureTest, DivinationBringsExperience)
{
	board().nextDivination = Divination::GET_EXPERIENCE;
	throwOntoCell(DIVINATION);
	waitForQuestion();
	savePictureWithWidth("board_lot");
	EXPECT_NE(collectTexts(*the<Theatre>().stage()).find("心得84"), std::string::npos);
}

TEST_P(DailyTaskPictureTest, WonDiceGamble)
{
	throwOntoCell(GAMBLE);
	waitForScreen<GambleUI>(20);
	savePictureWithWidth("gamble");
	EXPECT_TRUE(isDialogButtonEnabled("btnBig"));

	// A fixed reply replaces the server's own answer, so the bet on big wins in every run and the
	// picture stays the same.
	server().answer<PlaceBoardBet>([](Player &, const PlaceBoardBet &) {
		return BoardBetPlaced{.result = 1, .points = {{1, 5}, {2, 4}, {3, 6}}, .coin = 10000};
	});
	tap("btnBig");
	waitForMessage("你赢了");
	tick(0.9); // the coins fly to the counter
	savePictureWithWidth("gamble_won");
}

// ---------------------------------------------------------------- fights

TEST_P(DailyTaskPictureTest, MirrorWithItsRankingAndRewards)
{
	throwOntoCell(MIRROR);
	waitForScreen<ChallengeMirrorUI>(20);
	savePictureWithWidth("mirror");
	EXPECT_EQ(readRow("nodeRank", 1, "ttfName"), "燕小七");

	tap("btnReward");
	waitForScreen<MirrorRankRewardUI>();
	savePictureWithWidth("mirror_rewards");
}

TEST_P(DailyTaskPictureTest, VictoryOverTheMirrorImage)
{
	throwOntoCell(MIRROR);
	waitForScreen<ChallengeMirrorUI>(20);
	tap("btnChallenge");
	fightUntilFirstHit();
	savePictureWithWidth("mirror_hud");

	// The opponent dies at once instead of being fought down, which makes the victory independent
	// of the hero's strength.
	the<SceneFeatures>().getCurrentBout<MirrorDuel>()->opponent()->forceDeath();
	waitForScreen<MirrorResultUI>(20);
	savePictureWithWidth("mirror_result");
	EXPECT_TRUE(findVisibleNode("sprCracks")) << "the mirror breaks";
}

TEST_P(DailyTaskPictureTest, TollAfterADefeatByTheGovernor)
{
	throwOntoCell(OTHER_CITY);
	waitForQuestion();
	tap("btnChallengeCity");
	fightUntilFirstHit();
	savePictureWithWidth("governor_hud");

	the<Scene>().hero()->forceDeath();
	waitForScreen<MirrorResultUI>(20);
	savePictureWithWidth("governor_result");
	EXPECT_FALSE(findVisibleNode("sprRays")) << "these are for a victory";

	tap("btnExit");
	waitForScreen<DailyTaskUI>(20);
	// The toll is announced only on the board, after the result has been closed and the town has
	// been entered again.
	waitForMessage("不敌太守，缴纳过路费");
	savePictureWithWidth("governor_paid");
}

TEST_P(DailyTaskPictureTest, DamageInTheBasin)
{
	throwOntoCell(BASIN);
	fightUntilFirstHit();
	savePictureWithWidth("basin_hud");
	// The pointer is read again after the result has opened, so the bout must still exist while
	// its result is shown.
	const auto *fight = the<SceneFeatures>().getCurrentBout<BasinFight>();
	ASSERT_TRUE(fight);
	EXPECT_GT(fight->getDamage(), 0);

	// Nobody is killed here. The fight runs until its time is up, which takes longer than the
	// other waits allow.
	waitForScreen<ChallengeResultUI>(40);
	savePictureWithWidth("basin_result");
	EXPECT_EQ(readLabel("ttfDescContent"), std::to_string(fight->getDamage()));
}
