/*
 * Checks the arithmetic of the board on its own, without a server, a scene or an open screen. The
 * tests feed fixed numbers into free functions and small value types: the way of the piece, the
 * faces of the dice, the progress towards the chests, the update from a throw reply and the limits
 * of the map. No test keeps state for another.
 */
#include "features/dailytask/Board.h"
#include "gtest/gtest.h"

namespace {
// The cells on the way, with a bar where the next round begins.
std::string describePath(int goal, int from)
{
	std::string path;
	Step step = nextBoardStep(goal, from);
	// Each step starts from the cell of the step before. The end of a round adds a bar instead of
	// a number, but its cell is still passed on, and the step after it must lead to cell 1.
	while(step.kind != Step::arrived) {
		path += step.kind == Step::roundEnds ? "| " : std::to_string(step.cell) + " ";
		step = nextBoardStep(goal, step.cell);
	}
	return path;
}
}

TEST(BoardTest, PathContinuesFromTheLastCellToTheFirst)
{
	EXPECT_EQ(describePath(2, 26), "27 28 | 1 2 ");
	EXPECT_EQ(describePath(28, 26), "27 28 ");
	EXPECT_EQ(describePath(1, 28), "| 1 ");
	EXPECT_EQ(describePath(7, 7), "");
}

TEST(BoardTest, TwoDiceAddUpToTheRolledNumber)
{
	RandomSource random;
	random.seed(5);
	// The faces are random, so each sum is tried 40 times; the fixed seed makes a failure
	// repeatable.
	for(int number = 2; number <= 12; number++)
		for(int i = 0; i < 40; i++) {
			const auto faces = chooseDiceFaces(number, true, random);
			ASSERT_EQ(faces.size(), 2u);
			EXPECT_EQ(faces[0] + faces[1], number);
			EXPECT_TRUE(std::min(faces[0], faces[1]) >= 1 && std::max(faces[0], faces[1]) <= 6) << number;
		}

	EXPECT_EQ(chooseDiceFaces(5, false, random), std::vector{5});
	EXPECT_EQ(chooseDiceFaces(1, true, random), std::vector{1});
	for(const auto &[invalidNumber, hasTwoDice] : {std::pair(0, true), {13, true}, {7, false}, {-1, false}})
		EXPECT_TRUE(chooseDiceFaces(invalidNumber, hasTwoDice, random).empty()) << invalidNumber;
}

TEST(BoardTest, ChestProgressRestartsAfterTenRounds)
{
	const struct {
		int currentRound, completedRounds, progressPercent, openChests, lastCompletedInCycle;
	} cases[] = {{1, 0, 0, 0, 0}, {5, 4, 40, 2, 4}, {11, 10, 0, 0, 10}, {14, 13, 30, 1, 3}, {10, 9, 90, 3, 9}};
	for(auto &testCase : cases) {
		const Rounds rounds(testCase.currentRound);
		EXPECT_EQ(rounds.completed, testCase.completedRounds);
		EXPECT_EQ(rounds.progressPercent(), testCase.progressPercent);
		const auto isOpen = [&](auto &chest) { return rounds.isChestOpen(chest.rounds); };
		EXPECT_EQ(std::ranges::count_if(CHESTS, isOpen), testCase.openChests);
		EXPECT_EQ(rounds.lastCompletedRoundInCycle(), testCase.lastCompletedInCycle);
	}
}

TEST(BoardTest, DiceRollUpdatesOnlyTheValuesInTheReply)
{
	RichInfo board;
	const BoardDiceThrown reply{.value = 4,
								.double_dice = 1,
								.round = 3,
								.pos = 9,
								.dice_num = 7,
								.lucky_dice_num = 2,
								.cell_info = {{8, 1, ""}},
								.rich_point = 60,
								.add_rich_point = 10};
	updateAfterThrow(board, reply);
	EXPECT_EQ(board.dice_num, 0) << "a throw changes nothing before the board has been received";

	board.known = true;
	board.buy_dice_cost = 10;
	updateAfterThrow(board, reply);
	EXPECT_EQ(board.round, 3);
	EXPECT_EQ(board.dice_num, 7);
	EXPECT_EQ(board.cell_info.size(), 1u);
	EXPECT_EQ(board.add_rich_point, 10);
	EXPECT_EQ(board.buy_dice_cost, 10);
	// The throw of 4 counts double, so the piece walks 8 cells.
	EXPECT_EQ(DiceThrow(reply).countCellsToWalk(), 8);
}

TEST(BoardTest, TheMapAlwaysCoversTheScreen)
{
	const Size map{1500, 845}, screen{1024, 768};
	EXPECT_FLOAT_EQ(minimumMapScale(map, screen), 768 / 845.f);
	EXPECT_EQ(clampMapPosition({30, 20}, map, screen), (Vec2{0, 0}));
	// The left limit is 1024 - 1500 = -476. The y of -50 stays, as it is above 768 - 845 = -77.
	EXPECT_EQ(clampMapPosition({-600, -50}, map, screen), (Vec2{-476, -50}));
	// The fingers moved apart by 96, and 96 / 768 of the screen height adds 0.125.
	EXPECT_FLOAT_EQ(scaleByPinch(1, 96, map, screen), 1.125f);
	EXPECT_FLOAT_EQ(scaleByPinch(1, -500, map, screen), 768 / 845.f);
	EXPECT_FLOAT_EQ(scaleByPinch(1.9f, 500, map, screen), 2);
}
