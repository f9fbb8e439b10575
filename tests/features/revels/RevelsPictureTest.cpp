/*
 * Plays the event games on their screens, saves pictures at chosen moments and checks the labels
 * and nodes that belong to them. The common fixture opens all events and lets the client learn of
 * them before a screen is shown; the other fixtures build on it and prepare one game each. The
 * wheels and the wishing pool are played against the test server. For rock, paper, scissors and
 * the halberd the tests script the server's messages, because a picture of a certain outcome needs
 * a fixed result. Pictures follow a wait for a visible change or a short tick, so the order of
 * taps and ticks matters.
 */
#include "PictureSteps.h"
#include "TextsIn.h"
#include "WindowPictureTest.h"
#include "engine/Controls.h"
#include "features/GrownTest.h"
#include "gameserver/Activities.h"
#include "net/GameSocket.h"
#include "net/messages/pt_28.h"

namespace {
// The games of events, all of which are open.
class RevelsPictureTest : public Grown<PictureSteps<WindowPictureTest>> {
protected:
	RevelsPictureTest() : Grown(32)
	{
		the<ActivityCalendar>().allOpen = true;
		tick(0.2); // until the client knows the events
	}

	// Hands the message straight to the client's socket, so the server neither sends it nor takes
	// part.
	template <ServerMessage M> static void receive(const M &message) { the<GameSocket>().dispatchMessage(message); }
};
INSTANTIATE_TEST_SUITE_P(Windows, RevelsPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

// ---------------------------------------------------------------- the wheels

TEST_P(RevelsPictureTest, PointerTurnsToAPrize)
{
	openScreen("DrawRouletteUI");
	savePictureWithWidth("roulette");
	EXPECT_EQ(readLabel("labelDrawChance"), "1") << "every player has one free turn a day";

	// The reference is taken before the tap and read again at each check, so the wait ends once
	// the pointer has passed half a turn.
	const Node &pointer = *findVisibleNode("sprPointer");
	tap("btnDrawRoulette");
	ASSERT_TRUE(wait([&] { return pointer.rotation() > 180; }));
	savePictureWithWidth("roulette_turns");

	ASSERT_TRUE(wait([this] { return isDialogButtonEnabled("btnDrawRoulette"); }));
	savePictureWithWidth("roulette_won");
	EXPECT_EQ(readLabel("labelDrawChance"), "0");
	// Searches all texts of the dialog, so the name is found wherever the dialog lists its
	// winners.
	const std::string winners = collectTexts(*the<Screens>().findScreen("DrawRouletteUI")->dialog());
	EXPECT_NE(winners.find(player().role.ga.name), std::string::npos) << winners;
}

TEST_P(RevelsPictureTest, MultiplierWheelShowsItsFactors)
{
	// Both wheels share one dialog, and the number selects the one with the multipliers.
	openScreen("DrawRouletteUI", {.number = ActivityKind::multiplier});
	savePictureWithWidth("roulette_multiplier");
	EXPECT_TRUE(isTextVisible(*the<Screens>().findScreen("DrawRouletteUI")->dialog(), "2.5倍"));
}

// ---------------------------------------------------------------- rock, paper, scissors

namespace {
// The test itself sends the messages of the server that concern the game.
class RevelsFingerPictureTest : public RevelsPictureTest {
protected:
	enum { SCISSORS = 2, ROCK = 4, DRAWN = 1, WON = 3 };
	static constexpr ObjId GAME{77};
	static constexpr int TOKEN = 2, NO_TOKEN = 0; // without a token, the game is over
	static constexpr int CAKES = 9;

	// Opens the screen while an opponent is still being sought. The server must be told to ignore
	// the request before the screen opens, otherwise its own answer could mix with the messages of
	// the test.
	void openGame()
	{
		constexpr int GAMES_LEFT = 4;
		server().ignoreMessage<FindFingerGuessOpponent>();
		openScreen("FingerGuessUI");
		receive(FingerGuessOpponentSought{0, GAMES_LEFT});
	}

	// Takes the game past the search: the message names both players and carries a token, after
	// which the player can choose a hand. The rounds that follow refer to the same GAME.
	void startGame()
	{
		openGame();
		receive(FingerGuessOpponentFound{
			GAME, {player().id, player().role.ga.name, Career::eSpear}, {ObjId(7), "白芷", Career::eFefan}, TOKEN});
		tick(0.5); // until the opponent's figure is loaded
	}

	// Saves four pictures half a second apart, so two seconds of the round have passed when the
	// cakes are counted. A first picture of 0 gives fingers_0 to fingers_3, and 4 gives fingers_4
	// to fingers_7; overlapping numbers would make two tests use the same names.
	void saveRound(int firstPicture)
	{
		for(int i = 0; i < 4; i++) {
			tick(0.5);
			savePictureWithWidth("fingers_" + std::to_string(firstPicture + i));
		}
	}

	// A cake that is hidden but still a child of the node counts as taken.
	int countCakesOnTable()
	{
		return std::ranges::count_if(findVisibleNode("nodeRewardMooncake")->children(), &Node::visible);
	}
};
// GoogleTest doesn't pass the sizes of the base fixture on to a derived one, so each fixture needs
// its own instantiation.
INSTANTIATE_TEST_SUITE_P(Windows, RevelsFingerPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(RevelsFingerPictureTest, MessageShowsTheSearchForAnOpponent)
{
	openGame();
	savePictureWithWidth("fingers_matching");
	EXPECT_TRUE(findVisibleNode("nodeMatching"));
}

TEST_P(RevelsFingerPictureTest, PlayerChoosesAHand)
{
	startGame();
	savePictureWithWidth("fingers");
	EXPECT_TRUE(findVisibleNode("nodeMenu"));
	EXPECT_EQ(readLabel("labelName2"), "白芷");
}

TEST_P(RevelsFingerPictureTest, TieLeavesAllCakesOnTheTable)
{
	startGame();
	receive(HandsCompared{GAME, TOKEN, ROCK, ROCK, DRAWN});
	saveRound(0);
	EXPECT_EQ(countCakesOnTable(), CAKES);
}

TEST_P(RevelsFingerPictureTest, WinnerStrikesAndGetsACake)
{
	startGame();
	// The player's hand comes before the opponent's. Rock beats scissors, so one of the nine cakes
	// leaves the table and eight remain.
	receive(HandsCompared{GAME, TOKEN, ROCK, SCISSORS, WON});
	saveRound(4);
	EXPECT_EQ(countCakesOnTable(), CAKES - 1);
}

TEST_P(RevelsFingerPictureTest, ResultOpensAfterTheLastRound)
{
	startGame();
	// NO_TOKEN makes this round the last one, so the result opens without a further message.
	receive(HandsCompared{GAME, NO_TOKEN, ROCK, SCISSORS, WON});
	ASSERT_TRUE(wait([this] { return findVisibleNode("nodeResult"); }));
	tick(0.5); // until the result is fully visible
	savePictureWithWidth("fingers_over");
	EXPECT_EQ(countCakesOnTable(), CAKES - 1);
}

// ---------------------------------------------------------------- shooting at the halberd

namespace {
class RevelsHalberdPictureTest : public RevelsPictureTest {
protected:
	// The values begin at 1 because they serve both as the numbers of the child nodes to tap and
	// as the targets in the messages.
	enum Target { LEFT_BRANCH = 1, TIP, RIGHT_BRANCH };

	RevelsHalberdPictureTest() { openScreen("ShootHalberdUI"); }

	// The target that the shot will hit is already decided.
	void shootAt(Target chosen, Target hit)
	{
		// The answer must be set before the tap. The record names the target that was hit before
		// the chosen one: shootAt(TIP, LEFT_BRANCH) is answered with {1, 1, 2, 10}.
		server().answer<GuessHalberdShot>([=](Player &, const GuessHalberdShot &) {
			const int points = chosen == hit ? 40 : 10;
			return HalberdShot{.total_points = points, .shoot_record = {{1, hit, chosen, points}}};
		});
		// The nodes to tap are siblings of nodeHalberd, hence the search from its parent.
		tap(*findVisibleNode("nodeHalberd")->parent()->findChild(chosen));
	}
	void waitForResult()
	{
		// This relies on each scripted shot earning points, 10 at least, so that the label leaves
		// 0. A failed ASSERT_TRUE only ends this helper, not the test that calls it.
		ASSERT_TRUE(wait([this] { return readLabel("labelTotalPoints") != "0"; }));
		tick(0.5); // until the word about the result is fully visible
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, RevelsHalberdPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(RevelsHalberdPictureTest, ArrowMissesTheTip)
{
	shootAt(TIP, LEFT_BRANCH);
	tick(0.3); // The bow is drawn.
	savePictureWithWidth("halberd_drawn");
	tick(0.2); // The arrow is flying.
	savePictureWithWidth("halberd_flies");
	waitForResult();
	savePictureWithWidth("halberd_1");
	EXPECT_EQ(readLabel("labelTotalPoints"), "10");
}

TEST_P(RevelsHalberdPictureTest, ArrowHitsTheRightBranch)
{
	shootAt(RIGHT_BRANCH, RIGHT_BRANCH);
	waitForResult();
	savePictureWithWidth("halberd_2");
	EXPECT_EQ(readLabel("labelTotalPoints"), "40");
}

TEST_P(RevelsHalberdPictureTest, ArrowMissesTheLeftBranch)
{
	shootAt(LEFT_BRANCH, RIGHT_BRANCH);
	waitForResult();
	savePictureWithWidth("halberd_3");
	EXPECT_EQ(readLabel("labelTotalPoints"), "10");
}

TEST_P(RevelsHalberdPictureTest, AllShotsAreListed)
{
	HalberdGameState state{.total_points = 130};
	// Five misses at 10 points and two hits at 40 make the total of 130, which is sent separately
	// from the rows.
	state.shoot_record = {{1, LEFT_BRANCH, TIP, 10}, {2, RIGHT_BRANCH, RIGHT_BRANCH, 40}, {3, TIP, LEFT_BRANCH, 10},
						  {4, LEFT_BRANCH, TIP, 10}, {5, RIGHT_BRANCH, RIGHT_BRANCH, 40}, {6, TIP, LEFT_BRANCH, 10},
						  {7, LEFT_BRANCH, TIP, 10}};
	receive(state);
	savePictureWithWidth("halberd");
	EXPECT_EQ(findList("nodeRecord").get_total_cell(), 7);
	EXPECT_EQ(readLabel("labelTotalPoints"), "130");
}

// ---------------------------------------------------------------- the wishing pool

namespace {
class RevelsPoolPictureTest : public RevelsPictureTest {
protected:
	// There are more lamps than prizes, so wishing for the whole pool leaves 12 - 8 = 4 lamps.
	static constexpr int LAMPS = 12, PRIZES = 8;

	RevelsPoolPictureTest()
	{
		constexpr int LAMP = 91250001;
		putIntoBag(player(), LAMP, LAMPS);
		tick(0.2);
		openScreen("WishingPoolUI");
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, RevelsPoolPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(RevelsPoolPictureTest, LightStopsAtAPrize)
{
	savePictureWithWidth("pool");
	EXPECT_EQ(readLabel("labelToolsNum"), std::to_string(LAMPS));

	tap("btnMakeAWish");
	tick(0.8); // The light is hopping from prize to prize.
	savePictureWithWidth("pool_light");
	ASSERT_TRUE(wait([this] { return readLabel("labelToolsNum") == std::to_string(LAMPS - 1); }));
	tick(0.5); // until the prize is stamped
	savePictureWithWidth("pool_won");
	EXPECT_EQ(readLabel("labelMakeWishesConsume"), std::to_string(PRIZES - 1)) << "prizes that are left";
}

TEST_P(RevelsPoolPictureTest, AllWishesTogetherWinTheWholePool)
{
	tap("btnMakeWishes");
	tick(0.6); // The lamps are rising.
	savePictureWithWidth("pool_all");
	EXPECT_EQ(readLabel("labelToolsNum"), std::to_string(LAMPS - PRIZES));
	EXPECT_EQ(readLabel("labelMakeWishesConsume"), "0");
}

TEST_P(RevelsPoolPictureTest, MoreLampsCanBeBought)
{
	tap("btnShowBuyTools");
	tick(0.3);
	// The panel starts with one lamp, so three taps lead to four, at 20 each.
	for(int lamp = 2; lamp <= 4; lamp++)
		tap("btnAdd");
	savePictureWithWidth("pool_lamps");
	EXPECT_EQ(readLabel("labelBuyToolsNum"), "4");
	EXPECT_EQ(readLabel("labelTotalPrice"), "80");
}

TEST_P(RevelsPoolPictureTest, RulesAreExplained)
{
	tap("btnShowRules");
	savePictureWithWidth("pool_rules");
	EXPECT_TRUE(findVisibleNode("nodeRules"));
	EXPECT_NE(readLabel("labelRules"), "");
}
