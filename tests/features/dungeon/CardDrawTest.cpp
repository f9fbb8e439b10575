/*
 * Tests the bookkeeping behind the reward cards without any screen or server. A `CardDraw` starts
 * with a number of free and gold draws; requests mark cards as pending, confirmations use up
 * draws, and the exit button's action follows from what is left.
 */
#include "features/dungeon/CardDraw.h"
#include <gtest/gtest.h>

namespace {
using ExitAction = CardDraw::ExitAction;
using Positions = std::vector<int>;
}

TEST(CardDrawTest, ExitButtonDrawsTheFreeCardsThenTheGoldCardsThenLeaves)
{
	CardDraw draw(2, 1);
	EXPECT_EQ(draw.getExitAction(), ExitAction::drawFreeCards);
	// Both free draws are used up here, and the cards needn't be confirmed in order.
	for(int position : {4, 1})
		draw.confirmCard(CardRow::free, position);
	EXPECT_TRUE(draw.offersMoreCards());
	EXPECT_EQ(draw.getExitAction(), ExitAction::leave) << "the gold cards aren't shown yet";

	draw.openGoldRow();
	EXPECT_EQ(draw.getExitAction(), ExitAction::drawGoldCards);
	draw.confirmCard(CardRow::gold, 2);
	EXPECT_FALSE(draw.offersMoreCards());
	EXPECT_EQ(draw.getExitAction(), ExitAction::leave);
}

TEST(CardDrawTest, RemainingDrawsAreUsedForCardsThatAreNotRequestedYet)
{
	CardDraw draw(3, 0);
	EXPECT_EQ(draw.listCardsToRequest(CardRow::free), (Positions{1, 2, 3}));
	EXPECT_TRUE(draw.addRequest(CardRow::free, 2));
	EXPECT_FALSE(draw.addRequest(CardRow::free, 2)) << "each card is requested once";
	// One of three draws is pending for card 2, so two remain and go to the lowest other cards.
	EXPECT_EQ(draw.listCardsToRequest(CardRow::free), (Positions{1, 3}));

	draw.confirmCard(CardRow::free, 2);
	// The confirmation turns the pending draw into a used one, so the list stays the same.
	EXPECT_EQ(draw.listCardsToRequest(CardRow::free), (Positions{1, 3}));
	EXPECT_FALSE(draw.confirmCard(CardRow::free, 2)) << "a repeated reply uses no draw";
	EXPECT_EQ(draw.getDrawsLeft(CardRow::free), 2);
}

TEST(CardDrawTest, PlayerCanRetryOrLeaveAfterARefusal)
{
	CardDraw draw(2, 1);
	draw.confirmCard(CardRow::free, 1);
	draw.addRequest(CardRow::free, 3);
	draw.onRequestRefused();
	// One free draw is left, but after a refusal the button leaves instead of repeating the
	// request.
	EXPECT_EQ(draw.getExitAction(), ExitAction::leave);
	EXPECT_FALSE(draw.offersMoreCards());

	EXPECT_FALSE(draw.addRequest(CardRow::free, 1));
	// The refusal released card 3, while card 1 stays drawn.
	EXPECT_TRUE(draw.addRequest(CardRow::free, 3));
	draw.confirmCard(CardRow::free, 3);
	EXPECT_TRUE(draw.offersMoreCards());
}

TEST(CardDrawTest, NoCardIsRequestedWhileTheServerDraws)
{
	CardDraw draw(2, 1);
	draw.letServerDraw();
	EXPECT_FALSE(draw.addRequest(CardRow::free, 1));
	// The server's own choice must still be accepted, although no card was requested.
	EXPECT_TRUE(draw.confirmCard(CardRow::free, 1));
}
