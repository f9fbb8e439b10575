/*
 * Checks the game of rock, paper and scissors for cakes, from the search for an opponent to the
 * result. Some tests play against the simulated server, while others stop it from judging the
 * hands and send each round's result to the client themselves. A few skip the screen and look at
 * what the server keeps about games and wins. The last test connects two clients that play each
 * other. Hands can be chosen only while the menu is visible, so tests wait for it before each
 * choice.
 */
#include "SavedData.h"
#include "Shown.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/GrownTest.h"
#include "features/activity/ActivityController.h"
#include "features/chat/TwoClients.h"
#include "features/revels/FingerGuessUI.h"
#include "gameserver/Activities.h"
#include "net/GameSocket.h"
#include "net/messages/pt_28.h"
#include "ui/ScreenLock.h"

namespace {
const Shown fingers([] {
	FingerGuessUI::showDlg();
	the<GameSocket>().dispatchMessage(FingerGuessEntered{});
});

// The values of the hands are those sent to the server, and the hand buttons are found by them as
// well. The results are seen from the player's own side.
enum { PAPER = 1, SCISSORS = 2, ROCK = 4, LOST = 0, DRAWN = 1, WON = 3 };

class FingerGuessTest : public Grown<GameTest> {
protected:
	FingerGuessTest() { the<ActivityCalendar>().allOpen = true; }
	// Opens the screen in the usual way, which also starts the search for an opponent.
	void openFingerGuess()
	{
		tick(0.2);
		the<Screens>().show("FingerGuessUI");
		ASSERT_TRUE(wait([] { return FingerGuessUI::getBuiltInstance(); }));
		tick(0.5);
	}
	// The menu with the hands appears when a game starts and again after each round, so this also
	// waits for the next round.
	void waitForOpponent()
	{
		ASSERT_TRUE(wait([&] { return findVisibleNode("nodeMenu"); }));
	}
	// The menu must be visible, or there is no button to return.
	Node &handButton(int finger) { return *findVisibleNode("nodeMenu")->findChild(finger); }
	int countCakes()
	{
		int count = 0;
		// Cakes that have been won are hidden but stay in the tree, so only the visible ones
		// count.
		for(Node *cake : findVisibleNode("nodeRewardMooncake")->children())
			if(cake->visible())
				count++;
		return count;
	}
	// Hands the client a result as if the server had sent it. cakesLeft reaching 0 is what ends
	// the game, whatever number of cakes the screen still shows.
	void receiveRoundResult(int cakesLeft, int ownHand, int opponentHand, int result)
	{
		the<GameSocket>().dispatchMessage(
			HandsCompared{GAME, cakesLeft, uint8_t(ownHand), uint8_t(opponentHand), uint8_t(result)});
	}
	// The server only finds an opponent. The test itself sends the result of each round.
	void startGame()
	{
		// Choices get no reply, so the server can't judge a round in between.
		server().ignoreMessage<ShowHand>();
		server().answer<FindFingerGuessOpponent>([](Player &player, const FindFingerGuessOpponent &) {
			player.push(FingerGuessOpponentSought{0, 2});
			// The opponent comes first in this message and the player second, so the screen has to
			// tell them apart by their id.
			player.push(FingerGuessOpponentFound{GAME, {ObjId(7), "甲", 2}, {player.id, "乙", 1}, 2});
		});
		openFingerGuess();
		waitForOpponent();
		tick(); // the countdown starts
	}
	static constexpr ObjId GAME{77};
};
}

TEST_F(FingerGuessTest, GameEndsWhenNoCakeIsLeft)
{
	openFingerGuess();
	// The game that is being searched for is already taken off: 4 of 5 remain.
	EXPECT_EQ(readLabel("labelRemainTimes"), text("show_activity.finger_guess_remain_times", 4, 5));
	EXPECT_TRUE(findVisibleNode("nodeMatching"));

	waitForOpponent();
	EXPECT_EQ(countCakes(), 9);

	// Each turn takes a second, and a hand is thrown only if the menu is open. The limit of 60
	// keeps the test from running forever if the game doesn't end.
	for(int throws = 0; throws < 60 && !findVisibleNode("nodeResult"); throws++) {
		if(findVisibleNode("nodeMenu"))
			tap(handButton(throws % 2 ? ROCK : PAPER));
		tick(1);
	}
	ASSERT_TRUE(findVisibleNode("nodeResult"));
	EXPECT_EQ(countCakes(), 0);

	// The two taps together start one game, as the number of remaining games goes from 4 to 3.
	tap("nodeBtnPlayAgain");
	tick(0.3);
	tap(*findVisibleNode("nodeBtnPlayAgain")->children().front());
	tick(0.5);
	EXPECT_EQ(countCakes(), 9);
	EXPECT_TRUE(findVisibleNode("nodeMatching"));
	EXPECT_EQ(readLabel("labelRemainTimes"), text("show_activity.finger_guess_remain_times", 3, 5));
}

TEST_F(FingerGuessTest, NoonScoreCountsInTheEveningRanking)
{
	// The event's real opening hours matter here, so the calendar must not keep everything open.
	the<ActivityCalendar>().allOpen = false;
	the<WallClock>().setTime(1798804800); // the first of January 2027
	the<WallClock>().advance(the<Days>().realSecondsUntil(12));
	recordBestActivityResult(player(), ActivityKind::fingerGuess, 4);
	// From noon to eight in the evening, when the event is open again. The score from noon must
	// still be there.
	the<WallClock>().advance(8 * 3600);
	const auto event = makeActivityInfo(player(), ActivityKind::fingerGuess);
	ASSERT_TRUE(event);
	EXPECT_EQ(event->act_suite_id, 3);
	the<GameSocket>().send(
		RequestActivityRank{.act_suite_id = 3, .act_ins_id = 421, .act_temp_id = ActivityKind::fingerGuess});
	tick(0.3);
	EXPECT_EQ(the<ActivityController>().getRanking().my_point, 4);
}

TEST_F(FingerGuessTest, SearchEndsWhenThePlayerLeavesTheServer)
{
	int games = 0;
	// The subscription is kept in a variable so that it lasts until the end of the test.
	const auto subscription = the<GameSocket>().subscribeTo<FingerGuessOpponentFound>([&](auto &) { games++; });
	the<GameSocket>().send(FindFingerGuessOpponent{});
	tick(0.5);
	player().line->disconnect();
	tick(0.5);
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([this] { return !server().onlinePlayers().empty(); }));
	// As long as a search takes to find an opponent, so a search that went on after the
	// disconnection would start a game by now.
	tick(4);
	EXPECT_EQ(games, 0);
	EXPECT_EQ(makeActivityInfo(player(), ActivityKind::fingerGuess)->value[0], 5) << "the search doesn't cost a game";
}

TEST_F(FingerGuessTest, SearchDoesNotCostAGameIfTheServerEnds)
{
	the<GameSocket>().send(FindFingerGuessOpponent{});
	tick(0.5);
	// An empty archive gets the kept value written into it, while one created with a text has its
	// value read from it.
	Archive savedGames;
	serializeKept("guessesToday", player(), savedGames);
	// The kept text is the number of the day, then the games used on it. The running search isn't
	// counted yet.
	EXPECT_EQ(savedGames.toText(), std::to_string(the<Days>().dayNumber()) + " 0 ");
}

TEST_F(FingerGuessTest, LeavingAGameEndsTheWinsInARow)
{
	Archive twoWins("2 "), winsIfTheServerEnds, winsAfterwards;
	// Gives the player two wins in a row to lose.
	serializeKept("guessesInARow", player(), twoWins);
	the<GameSocket>().send(FindFingerGuessOpponent{});
	tick(4); // until an opponent is found
	serializeKept("guessesInARow", player(), winsIfTheServerEnds);
	// The wins are already kept as 0 while the game runs. If the server ended now, the game would
	// count as left.
	EXPECT_EQ(winsIfTheServerEnds.toText(), "0 ");

	the<GameSocket>().send(LeaveFingerGuess{});
	tick(0.2);
	serializeKept("guessesInARow", player(), winsAfterwards);
	EXPECT_EQ(winsAfterwards.toText(), "0 ");
}

TEST_F(FingerGuessTest, NoDialogOpensOverAGame)
{
	startGame();
	player().push(WingTrialFinished{}); // the trial of the wings has ended, which opens a dialog in town
	tick(2);
	EXPECT_FALSE(the<Screens>().findScreen("TriedWingUI"));
}

TEST_F(FingerGuessTest, TiedRoundTakesNoCake)
{
	startGame();
	EXPECT_EQ(readLabel("labelName2"), "甲") << "the name on the right is the opponent's";
	// The first tick of the countdown has been seen, and it starts at 15 seconds.
	EXPECT_EQ(readLabel("labelAutoGuess"), text("show_activity.auto_guess", 15));

	// Each result that takes effect closes the menu until the next round. A tie leaves all nine
	// cakes.
	receiveRoundResult(2, ROCK, ROCK, DRAWN);
	EXPECT_FALSE(findVisibleNode("nodeMenu"));
	waitForOpponent();
	EXPECT_EQ(countCakes(), 9);

	receiveRoundResult(1, ROCK, SCISSORS, WON);
	waitForOpponent();
	EXPECT_EQ(countCakes(), 8);

	// This comes from a game that the player has left.
	the<GameSocket>().dispatchMessage(HandsCompared{ObjId(5), 0, PAPER, PAPER, DRAWN});
	// The menu would have closed if the result had been taken as one of this game.
	EXPECT_TRUE(findVisibleNode("nodeMenu"));

	// The message says that no cake is left, so the game ends. The screen still shows 7, because
	// it takes away one for each round with a winner: 9, then 8, then 7.
	receiveRoundResult(0, ROCK, PAPER, LOST);
	ASSERT_TRUE(wait([&] { return findVisibleNode("nodeResult"); }));
	EXPECT_EQ(countCakes(), 7);
}

TEST_F(FingerGuessTest, PlayerCanChooseAgainAfterARefusalOrTimeout)
{
	startGame();
	tap(handButton(SCISSORS));
	tap(handButton(ROCK));
	// Long enough for the unanswered choice to time out.
	tick(5);
	EXPECT_EQ(server().countReceived<ShowHand>(), 1) << "a second choice isn't sent before the reply";
	EXPECT_TRUE(findVisibleNode("nodeMenu")) << "the player can choose again after a timeout";

	// A reply other than the default one is a refusal, after which the menu stays open for another
	// choice.
	server().answer<ShowHand>([](Player &, const ShowHand &) { return HandShown{2}; });
	tap(handButton(PAPER));
	tick(0.5);
	EXPECT_TRUE(findVisibleNode("nodeMenu"));

	server().answer<ShowHand>([](Player &, const ShowHand &) { return HandShown{}; });
	tap(handButton(ROCK));
	tick(0.5);
	EXPECT_EQ(server().lastReceived<ShowHand>()->finger, ROCK);
	// An accepted choice closes the menu and stops the countdown.
	EXPECT_FALSE(findVisibleNode("nodeMenu"));
	EXPECT_FALSE(findVisibleNode("labelAutoGuess"));

	receiveRoundResult(1, ROCK, SCISSORS, WON);
	FingerGuessUI::closeDlg(); // while the result of the round still shows
	tick(3);
	// Leaving is reported once, even though the screen closes in the middle of showing a round.
	EXPECT_EQ(server().countReceived<LeaveFingerGuess>(), 1);
}

TEST_F(FingerGuessTest, ScreenUnlocksWhenTheOpponentSearchTimesOut)
{
	server().ignoreMessage<FindFingerGuessOpponent>();
	openFingerGuess();
	EXPECT_TRUE(the<ScreenLock>().isLocked());

	// The search gets no answer, so the lock has to be released by its timeout.
	tick(10);
	EXPECT_FALSE(the<ScreenLock>().isLocked());

	FingerGuessUI::closeDlg();
	tick(1);
	// Now the screen closes while the search still holds the lock. A moment later it must be gone,
	// without waiting for the timeout.
	openFingerGuess();
	FingerGuessUI::closeDlg();
	tick(0.1);
	EXPECT_FALSE(the<ScreenLock>().isLocked()) << "the closed screen leaves no lock behind";
}

using TwoGuessFingersTest = TwoClientsTest;
TEST_F(TwoGuessFingersTest, BothPlayersSeeTheOpponentOnTheRight)
{
	// Both clients open the game. After two switches the first one is active again.
	for(int player = 0; player < 2; player++) {
		the<ActivityCalendar>().allOpen = true;
		the<Screens>().show("FingerGuessUI");
		tick(1);
		switchClient();
	}

	// Lets the server bring the two searching players together.
	tickBoth(1);

	std::vector<std::string> opponentNames;
	// The first client throws rock and the second paper, so the second one wins the round.
	for(const char *hand : {"btnRock", "btnPaper"}) {
		ASSERT_TRUE(wait([&] { return findVisibleNode(hand); }));
		opponentNames.push_back(readLabel("labelName2"));
		tap(hand);
		tick(0.2);
		switchClient();
	}
	EXPECT_EQ(opponentNames, (std::vector<std::string>{"灯影", "阿九"}));

	tickBoth(2.5);
	std::vector<bool> hasOneCake; // for each client, the player on the left and the one on the right
	for(int player = 0; player < 2; player++) {
		// The image with the number 1 marks the player who has one cake. The first client sees its
		// own side without a cake and the right one with it, hence false, true. The second client
		// sees the opposite.
		for(const char *number : {"sprMooncakeNum1", "sprMooncakeNum2"})
			hasOneCake.push_back(static_cast<Sprite *>(findVisibleNode(number))->frame() ==
								 the<Frames>().find("common_phb_1.png"));
		switchClient();
	}
	EXPECT_EQ(hasOneCake, (std::vector{false, true, true, false})) << "only the player with paper wins a cake";
}
